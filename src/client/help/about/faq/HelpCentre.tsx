/*
 * Draws the help centre in one of three views, chosen from the shared `faq` store: search results
 * while the search field holds text, else the articles of the chosen category, else a welcome with
 * the category tiles. The views hand no state to one another; they write to the store with
 * `faq.set`, and HelpCentre picks the next view from it. A single key in the store marks the open
 * article, so opening one closes another.
 */
import { ChevronLeft, SearchX } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { Button, Disclosure, SearchField, Tag, useBackGesture } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { CARD, IconTile } from '../documents/parts.tsx';
import { FAQ_DATA, type FaqArticle } from './articles.ts';
import { faq } from './faq.ts';
import { searchFaqArticles } from './search.ts';

const HEADING = 'text-lg font-extrabold text-white';

interface ArticleProps {
  /** Identifies the article among all that can be open. */
  id: string;
  article: FaqArticle;
  /** Shown as a chip above the question. */
  category?: string;
}

function Article({ id, article, category }: ArticleProps) {
  // One key is compared with the id of this row, so ids must differ among the rows on screen, or
  // two would open together.
  const isOpen = useStore(faq, ({ expandedFaqKey }) => expandedFaqKey === id);
  const row = useRef<HTMLDivElement>(null);
  // Opening an article closes the previous one, which may push this one out of view.
  useEffect(() => {
    // `nearest` scrolls no further than needed, and not at all if the row is in view. The effect
    // also runs on mount, so a row that starts open is brought into view too.
    if (isOpen) row.current?.scrollIntoView({ block: 'nearest' });
  }, [isOpen]);
  // A text that starts with "•" is cut at its line breaks and loses the first "• " of each line.
  // The texts serve as React keys, so paragraphs within an article, and items within a list, must
  // differ.
  return (
    <div ref={row} className="scroll-mt-20 scroll-mb-6">
      <Disclosure
        open={isOpen}
        onOpenChange={(open) => faq.set({ expandedFaqKey: open ? id : null })}
        title={
          <span className="grid min-w-0 justify-items-start gap-1.5 py-3.5">
            {category && <Tag>{category}</Tag>}
            {article.question}
          </span>
        }
      >
        <div className="grid gap-3 leading-relaxed text-pretty">
          {article.content.map((text) =>
            text.startsWith('•') ? (
              <ul key={text} className="list-disc space-y-1.5 pl-5 marker:text-amber">
                {text.split('\n').map((line) => (
                  <li key={line}>{line.replace('• ', '').trim()}</li>
                ))}
              </ul>
            ) : (
              <p key={text}>{text}</p>
            ),
          )}
        </div>
      </Disclosure>
    </div>
  );
}

function SearchResults({ text }: { text: string }) {
  const matches = searchFaqArticles(text);
  // The id joins the position and the question: for "badge" the first row gets "search_0_What is a
  // Creator Badge?". On a category page the same article has its bare question as the id.
  return (
    <section className="grid grid-cols-1 gap-2">
      <h3 className={`${HEADING} whitespace-pre-wrap`}>Search Results for "{text}"</h3>
      {matches.length === 0 && (
        <p className={`${CARD} flex items-start gap-3 text-muted`}>
          <SearchX aria-hidden size={20} className="mt-px shrink-0" />
          No matches found. Try typing different keywords like "badge", "wallet", "payout" or "comment".
        </p>
      )}
      {matches.map(({ category, ...article }, index) => (
        <Article key={article.question} id={`search_${index}_${article.question}`} article={article} category={category} />
      ))}
    </section>
  );
}

function Categories() {
  // Nine tiles in two columns leave the ninth alone in its row, and `last:odd:col-span-2`
  // stretches it over both. A tile also clears `expandedFaqKey`, because leaving a category does
  // not: an article left open there would otherwise be open on return.
  return (
    <>
      <section className={`${CARD} glow grid gap-2`}>
        <h3 className="text-xl font-extrabold text-balance text-white">Welcome to the Kelumi Help Center</h3>
        <p>Short answers about your account, your wallet, tips and everything else in the app. Search for a word, or pick a topic below.</p>
        <p>Kelumi is a creator economy built for Africa: people here earn in naira from those who enjoy their work.</p>
      </section>
      <section className="grid gap-3">
        <h3 className={HEADING}>Browse Categories</h3>
        <div className="grid grid-cols-2 gap-2.5">
          {FAQ_DATA.map(({ category, icon, items }) => (
            <button
              key={category}
              type="button"
              onClick={() => faq.set({ faqCategory: category, expandedFaqKey: null })}
              className="surface flex flex-col items-start gap-3 p-4 text-left transition duration-150 last:odd:col-span-2 hover:bg-raised active:scale-[0.98]"
            >
              <IconTile icon={icon} />
              <span>
                <span className="block font-bold text-white">{category}</span>
                <span className="block text-sm text-muted">{items.length} articles</span>
              </span>
            </button>
          ))}
        </div>
      </section>
    </>
  );
}

function Category({ name }: { name: string }) {
  const close = () => faq.set({ faqCategory: null });
  useBackGesture(true, close);
  // A name that FAQ_DATA does not hold gives just the button and the heading, without articles.
  return (
    <section className="grid grid-cols-1 justify-items-start gap-2 *:w-full">
      <Button variant="quiet" icon={ChevronLeft} onClick={close} className="-ml-3 w-fit! px-3!">
        Back to Help Topics
      </Button>
      <h3 className={HEADING}>Category: {name}</h3>
      {FAQ_DATA.find(({ category }) => category === name)?.items.map((article) => (
        <Article key={article.question} id={article.question} article={article} />
      ))}
    </section>
  );
}

export function HelpCentre() {
  const text = useStore(faq, ({ faqSearchText }) => faqSearchText);
  const category = useStore(faq, ({ faqCategory }) => faqCategory);
  // Text is tested first, so a search covers the chosen category without clearing it, and emptying
  // the field leads back there. A single blank counts as text here and lists all articles.
  return (
    <div className="grid grid-cols-1 gap-5">
      <SearchField
        label="Search the Help Center"
        placeholder="Search Help Center topics..."
        value={text}
        onChange={(faqSearchText) => faq.set({ faqSearchText, expandedFaqKey: null })}
      />
      {text ? <SearchResults text={text} /> : category ? <Category name={category} /> : <Categories />}
    </div>
  );
}
