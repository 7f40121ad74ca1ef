/*
 * Lists articles as cards that a search text and a category can narrow down. The filter belongs to
 * the parent and comes back through `onFilter`, so `BlogSite` can keep it while an article
 * replaces the listing. The cards and the category chips are derived from `posts` on each render,
 * with no copy to keep in step.
 */
import { Chips, cx, SearchField } from '#/client/kit/index.ts';
import type { JournalPost } from '#/services/journalService.ts';
import { textFilter } from '#/services/lib/index.ts';
import { Cover } from './Cover.tsx';
import { JournalLink } from './JournalLink.tsx';
import { formatJournalDate } from './untrusted.ts';

interface JournalFilter {
  query: string;
  category: string;
}

/**
 * Serves both as the first chip and as the value that switches the category test off in
 * `filterPosts`.
 */
const ALL = 'All';
export const NO_FILTER: JournalFilter = { query: '', category: ALL };

/**
 * Leaves out empty categories and repeats, and sorts before `ALL` is put in front, so that it
 * stays first: "B", "A", "" and "B" give "All", "A", "B".
 */
export const categoriesOf = (posts: JournalPost[]): string[] => [
  ALL,
  ...[...new Set(posts.map((post) => post.category).filter(Boolean))].sort(),
];

/**
 * A post must pass both tests. The text is searched in title, excerpt and category together, so
 * "playbook" finds an article whose category is "Creator Playbook" even if its title lacks the
 * word. The order of `posts` is kept.
 */
export function filterPosts(posts: JournalPost[], { query, category }: JournalFilter): JournalPost[] {
  const matches = textFilter(query);
  return posts.filter(
    (post) => (category === ALL || post.category === category) && matches(`${post.title} ${post.excerpt} ${post.category}`),
  );
}

interface JournalListingProps {
  posts: JournalPost[];
  filter: JournalFilter;
  /**
   * Receives the whole filter, not just the changed field: typing a search keeps the chosen
   * category, and the other way round.
   */
  onFilter(filter: JournalFilter): void;
  /** Opens an article in place, inside the app. */
  onOpen?(post: JournalPost): void;
}

export function JournalListing({ posts, filter, onFilter, onOpen }: JournalListingProps) {
  // The chips are built from `posts`, not from this result. Otherwise choosing one category would
  // remove the others from the choice.
  const found = filterPosts(posts, filter);
  return (
    <main className="relative mx-auto w-full max-w-300 px-5">
      <div className="pt-9 pb-7 @3xl:pt-18 @3xl:pb-12">
        <p className="text-sm font-bold text-amber">The Kelumi Journal</p>
        <h1 tabIndex={-1} className="mt-2 text-3xl font-extrabold text-white outline-none @3xl:text-5xl">
          Ideas for people
          <br />
          building what’s next.
        </h1>
        <p className="mt-4 max-w-130 text-base text-pretty text-soft @3xl:text-lg">
          African creator stories, practical playbooks and sharp perspectives on culture, creativity and making a living from what you
          create.
        </p>
      </div>
      <div className="flex flex-col gap-3 @3xl:flex-row-reverse @3xl:justify-between">
        <SearchField
          label="Search articles"
          placeholder="Search the journal…"
          value={filter.query}
          onChange={(query) => onFilter({ ...filter, query })}
          className="@3xl:w-70"
        />
        <Chips
          label="Categories"
          variant="accent"
          options={categoriesOf(posts).map((value) => ({ value, label: value }))}
          value={filter.category}
          onChange={(category) => onFilter({ ...filter, category })}
          className="-mx-5 px-5 @3xl:mx-0 @3xl:px-0"
        />
      </div>
      <section aria-label="Published articles" className="mt-8 grid gap-x-8 gap-y-11 @3xl:mt-10 @3xl:grid-cols-2 @3xl:gap-y-16">
        {found.map((post, index) => (
          // With an odd number, the first card fills a row, so that no row has a gap.
          <ArticleCard key={post.id} post={post} isLead={index === 0 && found.length % 2 === 1} onOpen={onOpen && (() => onOpen(post))} />
        ))}
        {found.length === 0 && <p className="py-16 text-center text-muted @3xl:col-span-2">No stories match that search yet.</p>}
      </section>
    </main>
  );
}

interface ArticleCardProps {
  post: JournalPost;
  /**
   * Spans both columns in a wide container. With five results the first card takes a row and the
   * other four fill two; with four results no card leads.
   */
  isLead: boolean;
  /**
   * Already bound to this card's post by the listing. It stays undefined when the listing has no
   * `onOpen`, which makes the card an ordinary link to the article's own page.
   */
  onOpen?(): void;
}

function ArticleCard({ post, isLead, onOpen }: ArticleCardProps) {
  return (
    <JournalLink
      slug={post.slug}
      onOpen={onOpen}
      className={cx(
        'group block min-w-0 rounded-media',
        isLead && '@3xl:col-span-2 @3xl:grid @3xl:grid-cols-[3fr_2fr] @3xl:items-center @3xl:gap-12',
      )}
    >
      <Cover url={post.coverImageUrl} alt={`${post.title} — article preview`} className="rounded-media" />
      <div className="mt-4.5">
        <p className="text-sm text-muted">
          <span className="font-bold text-amber">{post.category}</span> · {formatJournalDate(post.publishedAt)}
        </p>
        <h2 dir="auto" className={cx('mt-1.5 text-2xl font-extrabold text-balance text-white', isLead && '@3xl:text-3xl')}>
          {post.title}
        </h2>
        <p dir="auto" className="mt-2 text-base text-pretty text-soft">
          {post.excerpt}
        </p>
        <p className="mt-3 font-bold text-amber">
          Read article <span aria-hidden>→</span>
        </p>
      </div>
    </JournalLink>
  );
}
