/*
 * Shows one journal article with its cover, body and comments, and lets the reader turn to its
 * neighbours in the listing by swipe or button. A touch is noted when it starts and measured when
 * it ends; the result is a step of 1, -1 or 0 through `posts`. The view does not change the
 * article itself: it calls `onSelect`, and the parent has to pass the new one as `article`.
 */
import { ArrowLeft, ArrowRight } from 'lucide-react';
import type { ReactNode, TouchEvent } from 'react';
import type { JournalComment, JournalPost } from '#/services/journalService.ts';
import { ArticleBody } from './ArticleBody.tsx';
import { Cover } from './Cover.tsx';
import { JournalComments } from './JournalComments.tsx';
import { JournalLink } from './JournalLink.tsx';
import { formatJournalDate } from './untrusted.ts';

declare global {
  interface Window {
    /** Where the current touch on an article began, in viewport pixels. */
    __klBlogTouch?: { x: number; y: number } | null;
  }
}

/** 1 for a swipe to the left, -1 for one to the right, 0 for any other movement. */
export function swipeDirection(dx: number, dy: number): -1 | 0 | 1 {
  // The finger must travel more than 90 pixels sideways and less than 65 up or down. A movement of
  // -120 and 30 gives 1, the next article; exactly 90 sideways or 65 down gives 0, so scrolling
  // does not turn the page.
  if (Math.abs(dx) <= 90 || Math.abs(dy) >= 65) return 0;
  return dx < 0 ? 1 : -1;
}

function startSwipe({ target, touches }: TouchEvent): void {
  const touch = touches[0];
  // In the comment form a finger moves the cursor, and two fingers zoom.
  const isSwipe = touch && touches.length === 1 && !(target as Element).closest('form');
  // Null also cancels a swipe under way: a second finger starts a new touch event with two
  // touches, which wipes out the first position.
  window.__klBlogTouch = isSwipe ? { x: touch.clientX, y: touch.clientY } : null;
}

function endSwipe({ changedTouches }: TouchEvent): -1 | 0 | 1 {
  const start = window.__klBlogTouch;
  // A lifted finger is no longer in `touches`, so its last position comes from `changedTouches`.
  const end = changedTouches[0];
  // Cleared after reading, so that one start cannot serve two endings.
  window.__klBlogTouch = null;
  return start && end ? swipeDirection(end.clientX - start.x, end.clientY - start.y) : 0;
}

interface ArticleViewProps {
  article: JournalPost;
  /** The listing that "previous" and "next" move through. */
  posts: JournalPost[];
  /**
   * Called by a swipe and by both buttons, and only with a post from `posts`.
   */
  onSelect(post: JournalPost): void;
  /** Opens the listing in place, inside the app. */
  onOpenListing?(): void;
  onTipComment?(comment: JournalComment): void;
}

export function ArticleView({ article, posts, onSelect, onOpenListing, onTipComment }: ArticleViewProps) {
  // Compared by slug, so `article` may be a different object from the one in the listing. If the
  // listing lacks it, the position is -1: there is no previous article, and the next is the first
  // post.
  const position = posts.findIndex(({ slug }) => slug === article.slug);
  const previous = posts[position - 1];
  const next = posts[position + 1];
  const turn = (direction: -1 | 0 | 1) => {
    // A direction of 0 stops here. Past either end the index finds nothing, so a swipe on the
    // first or last article has no effect.
    const post = direction && posts[position + direction];
    if (post) onSelect(post);
  };
  const date = formatJournalDate(article.publishedAt);
  // The heading takes focus from code through `tabIndex={-1}` but stays out of the tab order. `||`
  // makes an empty author name fall back to the editorial desk, just as a missing one does.
  return (
    <main className="relative mx-auto w-full max-w-300 px-5">
      {/* Without a `touch-action`, a long sideways swipe triggers the browser's back gesture. */}
      <article onTouchStart={startSwipe} onTouchEnd={(event) => turn(endSwipe(event))} className="touch-pan-y touch-pinch-zoom">
        <JournalLink
          onOpen={onOpenListing}
          className="inline-flex min-h-11 items-center py-3 text-sm font-semibold text-muted hover:text-white @3xl:mt-4"
        >
          ← Back to the journal
        </JournalLink>
        <header className="@3xl:mt-6 @3xl:grid @3xl:grid-cols-2 @3xl:items-center @3xl:gap-14">
          <Cover eager url={article.coverImageUrl} alt="" className="-mx-5 @3xl:order-2 @3xl:mx-0 @3xl:rounded-media" />
          <div className="pt-6 @3xl:pt-0">
            <p className="text-sm text-muted">
              <span className="font-bold text-amber">{article.category}</span> · {date}
            </p>
            <h1 dir="auto" tabIndex={-1} className="mt-2 text-3xl font-extrabold text-balance text-white outline-none @5xl:text-5xl">
              {article.title}
            </h1>
            <p dir="auto" className="mt-4 text-lg text-pretty text-soft @3xl:text-xl">
              {article.excerpt}
            </p>
            <p className="mt-5 text-sm text-muted">
              By <span className="font-semibold text-white">{article.authorName || 'Kelumi Editorial Desk'}</span> · {date}
            </p>
          </div>
        </header>
        <div className="mx-auto mt-7 max-w-170 @3xl:mt-16">
          <ArticleBody markdown={article.bodyMarkdown} />
          <JournalComments slug={article.slug} onTipComment={onTipComment} />
          <nav aria-label="Articles" className="mt-12 grid grid-cols-2 gap-3">
            <TurnButton post={previous} onSelect={onSelect}>
              <ArrowLeft aria-hidden size={20} />
              Previous article
            </TurnButton>
            <TurnButton post={next} onSelect={onSelect}>
              <ArrowRight aria-hidden size={20} />
              Swipe left or tap for next
            </TurnButton>
          </nav>
          <JournalLink onOpen={onOpenListing} className="mt-4 flex min-h-11 items-center justify-center font-bold text-amber">
            Explore more from Kelumi Journal
          </JournalLink>
        </div>
      </article>
    </main>
  );
}

interface TurnButtonProps {
  post?: JournalPost;
  onSelect(post: JournalPost): void;
  children: ReactNode;
}

/**
 * Without a post the button stays in its place, disabled and faded, so the two columns keep their
 * layout at both ends of the listing.
 */
function TurnButton({ post, onSelect, children }: TurnButtonProps) {
  return (
    <button
      type="button"
      disabled={!post}
      onClick={() => post && onSelect(post)}
      className="surface flex flex-col items-center gap-2 px-3 py-4 text-center text-sm font-bold text-balance text-white transition duration-150 hover:bg-raised active:scale-[0.97] disabled:opacity-40 disabled:active:scale-100"
    >
      {children}
    </button>
  );
}
