/*
 * Turns the markdown of a journal article into React elements. `renderJournalMarkdown` cuts it
 * into typed blocks, and Block chooses the element for each by its `type`. Quotes and
 * conversations look up their pictures in the same map, by the exact name. All text is passed as
 * React children, so markup inside it is shown as characters and not interpreted.
 */
import { Avatar, cx } from '#/client/kit/index.ts';
import { type ConversationRow, type JournalBlock, renderJournalMarkdown } from './journalMarkdown.ts';

/** The editorial desk: the people whom articles quote. */
const PORTRAITS = new Map([
  ['Wumble', '/journal/wumble.jpg'],
  ['Auntie Wumble', '/journal/auntie-wumble.jpg'],
  ['Boss Wumble', '/journal/boss-wumble.jpg'],
  ['General Wumble', '/journal/general-wumble.jpg'],
  ['Professor Wumble', '/journal/professor-wumble.jpg'],
]);

/** Wider than the text, which gives the page its rhythm on a large screen. */
const WIDE = 'my-10 @3xl:-mx-14 @3xl:my-14';

export function ArticleBody({ markdown }: { markdown: string }) {
  return (
    <div dir="auto" className="text-lg leading-7 @3xl:text-xl @3xl:leading-8.5">
      {renderJournalMarkdown(markdown).map((block, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: blocks never move, and two may be equal
        <Block key={index} block={block} isFirst={index === 0} />
      ))}
    </div>
  );
}

/** For the first paragraph, unless it begins with an "I", which would look like a bar. */
const DROP_CAP =
  'flow-root first-letter:float-left first-letter:mt-1 first-letter:mr-2.5 first-letter:text-5xl first-letter:leading-13 first-letter:font-extrabold first-letter:text-orange';

function Block({ block, isFirst }: { block: JournalBlock; isFirst: boolean }) {
  switch (block.type) {
    case 'paragraph':
      // Needs a capital from A to Z other than "I" as the very first character: "The desk" gets
      // the large letter, while "In Lagos", "“The desk" and "2 ideas" do not. Nor does a paragraph
      // that follows an opening heading, since it is not block 0.
      return <p className={cx('my-5 @3xl:my-6', isFirst && /^[A-HJ-Z]/.test(block.text) && DROP_CAP)}>{block.text}</p>;
    case 'list':
      return (
        <ul className="my-5 list-disc space-y-2 ps-6 marker:text-orange">
          {block.items.map((item, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: items never move, and two may be equal
            <li key={index}>{item}</li>
          ))}
        </ul>
      );
    case 'heading': {
      // JSX reads a lower-case name as a literal tag, so the variable needs its capital. Level 2
      // gives `h2` and the larger type; other levels get the smaller one.
      const Heading = `h${block.level}` as const;
      return (
        <Heading className={cx('mt-9 mb-3 font-extrabold text-white', block.level === 2 ? 'text-2xl' : 'text-xl')}>{block.text}</Heading>
      );
    }
    case 'quote':
      return <Quote text={block.text} citation={block.citation} />;
    case 'conversation':
      return <Conversation rows={block.rows} />;
  }
}

function Quote({ text, citation }: { text: string; citation: string }) {
  // A citation without a portrait, or spelled differently, is shown as text alone.
  const portrait = PORTRAITS.get(citation);
  return (
    <figure className={WIDE}>
      <div aria-hidden className="accent mb-5 h-1 w-12 rounded-full" />
      <blockquote className="text-2xl font-extrabold text-balance text-white @3xl:text-3xl">“{text}”</blockquote>
      <figcaption className="mt-4 flex items-center gap-3 text-base font-semibold text-muted">
        {portrait && <Avatar src={portrait} size={36} />}
        <span className="min-w-0">{citation}</span>
      </figcaption>
    </figure>
  );
}

function Conversation({ rows }: { rows: ConversationRow[] }) {
  // A Set keeps the order of first appearance, which numbers the speakers from 0.
  const speakers = [...new Set(rows.map(({ speaker }) => speaker))];
  return (
    <figure className={cx(WIDE, 'surface px-4 pt-5 pb-6 @3xl:px-14 @3xl:py-9')}>
      <figcaption className="mb-5 text-center text-sm font-semibold text-muted">A conversation at the editorial desk</figcaption>
      <div className="space-y-4">
        {rows.map(({ speaker, words }, index) => {
          // Speakers with an odd number stand on the right. If Wumble, Boss Wumble and Professor
          // Wumble speak in that order, they are 0, 1 and 2, so only Boss Wumble is on the right.
          // A speaker keeps the same side throughout.
          const isReply = speakers.indexOf(speaker) % 2 === 1;
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: rows never move, and two may be equal
            <div key={index} className={cx('flex items-end gap-2.5', isReply && 'flex-row-reverse')}>
              <Avatar src={PORTRAITS.get(speaker)} size={40} />
              <p
                className={cx(
                  'max-w-[78%] rounded-media px-4 py-2.5 text-base @3xl:text-lg',
                  isReply ? 'rounded-br-tail bg-orange/22 text-white' : 'rounded-bl-tail bg-raised text-white',
                )}
              >
                <strong className={cx('block text-sm', isReply ? 'text-amber' : 'text-muted')}>{speaker}</strong> {words}
              </p>
            </div>
          );
        })}
      </div>
    </figure>
  );
}
