import { useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useBackGesture } from '#/client/kit/index.ts';
import type { JournalComment, JournalPost } from '#/services/journalService.ts';
import { ArticleView } from './ArticleView.tsx';
import { applyArticleSeo, rememberHead } from './articleSeo.ts';
import { JournalHeader } from './JournalHeader.tsx';
import { JournalLink } from './JournalLink.tsx';
import { JournalListing, NO_FILTER } from './JournalListing.tsx';
import { pictureUrl } from './untrusted.ts';
import { useJournal } from './useJournal.ts';

/** Describes the article, or the journal if there is none, in the page's head. */
function describePage(article: JournalPost | undefined): void {
  const url = `${window.location.origin}/blog`;
  if (article) {
    const { title, seoTitle, excerpt, seoDescription, slug, coverImageUrl } = article;
    applyArticleSeo(seoTitle || title, seoDescription || excerpt, `${url}/${slug}`, pictureUrl(coverImageUrl));
  } else {
    const description = 'Creator playbooks, African digital culture, creative business and practical ways to build a sustainable career.';
    applyArticleSeo('Kelumi Journal — Ideas for Africa’s Creator Economy', description, url);
  }
}

const focusTitle = (page: HTMLElement | null) => page?.querySelector('h1')?.focus({ preventScroll: true });

interface BlogSiteProps {
  /** Inside the app, where everything opens in place. */
  embedded?: boolean;
  onClose?(): void;
  onTipComment?(comment: JournalComment): void;
}

export function BlogSite({ embedded = false, onClose, onTipComment }: BlogSiteProps) {
  const { slug, posts, article, selectArticle, openListing } = useJournal(embedded);
  const [filter, setFilter] = useState(NO_FILTER);
  const page = useRef<HTMLDivElement>(null);

  useEffect(rememberHead, []);
  useEffect(() => describePage(article), [article]);

  useEffect(() => {
    // An article that had to load first has replaced the title that had the focus.
    if (embedded && article && document.activeElement === document.body) focusTitle(page.current);
  }, [embedded, article]);

  /** Starts at the top, with the focus on the title, as a page load would. */
  const showArticle = (post: JournalPost) => {
    flushSync(() => selectArticle(post));
    page.current?.scrollIntoView();
    focusTitle(page.current);
  };
  /** Returns to the card of the article that was open. */
  const showListing = () => {
    flushSync(openListing);
    const card = page.current?.querySelector<HTMLElement>(`main a[href="#${CSS.escape(article?.slug ?? '')}"]`);
    (card ?? page.current)?.scrollIntoView({ block: card ? 'center' : 'start' });
    if (card) card.focus({ preventScroll: true });
    else focusTitle(page.current);
  };
  const inPlace = embedded ? showListing : undefined;
  useBackGesture(embedded && slug !== '', showListing);

  return (
    <div ref={page} className="@container relative flex min-h-dvh flex-col bg-ground text-soft">
      <div aria-hidden className="glow pointer-events-none absolute inset-x-0 top-0 h-120" />
      <JournalHeader onOpenListing={inPlace} onClose={onClose} />
      {slug === '' && <JournalListing posts={posts} filter={filter} onFilter={setFilter} onOpen={embedded ? showArticle : undefined} />}
      {slug !== '' && article && (
        <ArticleView article={article} posts={posts} onSelect={showArticle} onOpenListing={inPlace} onTipComment={onTipComment} />
      )}
      {slug !== '' && !article && <Unavailable onOpenListing={inPlace} />}
      <footer className="relative mt-auto px-5 pt-16 pb-[calc(env(safe-area-inset-bottom)+1.75rem)] text-center text-sm text-muted">
        Kelumi Journal · Built for Africa’s creator economy
      </footer>
    </div>
  );
}

/** Fades in late, because an article that is not built in also shows this until it has loaded. */
const Unavailable = ({ onOpenListing }: { onOpenListing?(): void }) => (
  <main className="relative px-5 py-24 text-center transition-opacity delay-300 duration-200 starting:opacity-0">
    <h1 tabIndex={-1} className="text-xl font-bold text-white outline-none">
      Article unavailable
    </h1>
    <p className="mt-1.5 text-muted">This article may have been unpublished.</p>
    <JournalLink onOpen={onOpenListing} className="mt-4 inline-flex min-h-11 items-center font-bold text-amber">
      Return to the journal
    </JournalLink>
  </main>
);
