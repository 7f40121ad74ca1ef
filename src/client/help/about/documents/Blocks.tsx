/*
 * Draws the content of a policy from plain data. `Blocks` hands each entry to `BlockView`, which
 * tells the kinds apart by the property they have and falls back to a list of items. Groups hold
 * blocks themselves, so `GroupBlock` calls `Blocks` again and the nesting can go to any depth. The
 * styles that begin with `in-data-legal` apply inside an element with the `data-legal` attribute,
 * which `PolicyDocument` sets.
 */
import { Button, cx } from '#/client/kit/index.ts';
import { IconTile, TONES } from './parts.tsx';
import type { Block, Group } from './policy.ts';

/**
 * `Rich` makes bold parts white; in a `danger` paragraph they take the red of the text around them
 * instead.
 */
const PARAGRAPHS = {
  strong: 'font-bold text-white',
  note: 'text-sm text-muted italic',
  accent: 'font-semibold text-amber',
  success: 'font-semibold text-green',
  danger: 'font-semibold text-red-soft [&_strong]:text-inherit',
};

const RECORD = 'rounded-card bg-white/5 px-3.5 py-3 font-mono text-xs';

const LISTS = {
  bullets: { list: 'list-disc space-y-1.5 pl-5 marker:text-amber', item: 'pl-0.5' },
  steps: { list: 'list-decimal space-y-2 pl-5 marker:font-bold marker:text-white', item: 'pl-1' },
  tiles: {
    list: 'grid grid-cols-2 gap-1.5',
    item: 'flex items-center rounded-card bg-white/5 px-3 py-2 text-xs font-bold text-white in-data-legal:uppercase',
  },
  phrases: { list: 'grid grid-cols-2 gap-1.5', item: cx(RECORD, 'flex items-center') },
  chips: { list: 'flex flex-wrap gap-1.5', item: 'rounded-full bg-white/7 px-3 py-1 text-xs font-bold text-white' },
};

/** Every second part of a text that is split at "**" is bold. */
const Rich = ({ text }: { text: string }) =>
  text.split('**').map((part, index) =>
    index % 2 === 1 ? (
      <strong key={part} className="font-bold text-white">
        {part}
      </strong>
    ) : (
      part
    ),
  );

/**
 * Without `boxed`, a tone colours the title and the icon but gives no background.
 */
function GroupBlock({ title, icon, tone, boxed, blocks }: Group) {
  return (
    <section className={cx('min-w-0', boxed ? 'rounded-card p-4' : 'not-first:mt-3', boxed && (tone ? TONES[tone].surface : 'bg-white/5'))}>
      <div className="mb-2 flex items-center gap-2.5">
        {icon && <IconTile icon={icon} tone={tone} />}
        <h5
          className={cx(
            'font-extrabold in-data-legal:text-sm in-data-legal:tracking-wide in-data-legal:uppercase',
            tone ? TONES[tone].text : 'text-white',
          )}
        >
          {title}
        </h5>
      </div>
      <Blocks blocks={blocks} />
    </section>
  );
}

function BlockView({ block }: { block: Block }) {
  // Has to come first, because `in` throws on a string. A text such as "**Never** share it" splits
  // into "", "Never" and " share it": the empty first part keeps the bold one at an odd index.
  if (typeof block === 'string') {
    return (
      <p>
        <Rich text={block} />
      </p>
    );
  }
  if ('text' in block) {
    return (
      <p className={PARAGRAPHS[block.as]}>
        <Rich text={block.text} />
      </p>
    );
  }
  // Groups that are not boxed have a top margin unless they come first. The grid removes it, or
  // the second column would start lower than the first.
  if ('columns' in block) {
    return (
      <div className="grid gap-3 *:mt-0! min-[30rem]:grid-cols-2">
        {block.columns.map((group) => (
          <GroupBlock key={group.title} {...group} />
        ))}
      </div>
    );
  }
  if ('buttons' in block) {
    return (
      <div className="flex flex-wrap gap-2 *:grow">
        {block.buttons.map(({ label, icon, onClick }) => (
          <Button key={label} variant={icon ? 'white' : 'soft'} icon={icon} onClick={onClick} className="px-3.5! text-sm!">
            {label}
          </Button>
        ))}
      </div>
    );
  }
  if ('blocks' in block) return <GroupBlock {...block} />;

  const { items, as = 'bullets' } = block;
  // These two are joined into one paragraph and skip `Rich`, so a "**" in their items would show
  // as it is.
  if (as === 'line' || as === 'record') return <p className={as === 'record' ? RECORD : undefined}>{items.join(', ')}</p>;
  const List = as === 'steps' ? 'ol' : 'ul';
  // `as` can now be just a key of `LISTS`. The items' texts serve as React keys below, so a list
  // must not contain the same text twice.
  const { list, item } = LISTS[as];
  return (
    <List className={list}>
      {items.map((text) => (
        <li key={text} className={item}>
          <span>
            <Rich text={text} />
          </span>
        </li>
      ))}
    </List>
  );
}

export const Blocks = ({ blocks }: { blocks: Block[] }) => (
  <div className="grid grid-cols-1 gap-3">
    {blocks.map((block, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the documents never change
      <BlockView key={index} block={block} />
    ))}
  </div>
);
