import { useEffect, useState } from 'react';
import { type JournalPost, journalService } from '#/services/journalService.ts';
import { latestOnly } from '#/services/lib/index.ts';
import { builtInArticle, JOURNAL_FALLBACK_POSTS, mergeFallbackArticle } from './builtInArticles.ts';

declare global {
  interface Window {
    /** Data that a server can embed in the page, to save the first request. */
    __KELUMI_BLOG_INITIAL__?: { type: 'listing'; posts?: JournalPost[] } | { type: 'article'; post?: JournalPost };
  }
}

/** The slug in "/blog/<slug>", or empty for the listing. */
export function slugFromPath(path: string): string {
  const [, root, slug = ''] = path.replace(/\/+$/, '').split('/');
  if (root !== 'blog') return '';
  try {
    return decodeURIComponent(slug);
  } catch {
    // No article has such a slug, so the page says that it is unavailable.
    return slug;
  }
}

/** The embedded data that fits a view, which then needs no request. */
function embeddedPost(slug: string): JournalPost | undefined {
  const initial = window.__KELUMI_BLOG_INITIAL__;
  return initial?.type === 'article' && initial.post?.slug === slug ? initial.post : undefined;
}
function embeddedPosts(): JournalPost[] | undefined {
  const initial = window.__KELUMI_BLOG_INITIAL__;
  return initial?.type === 'listing' ? (initial.posts ?? []) : undefined;
}

function firstArticle(slug: string): JournalPost | undefined {
  const post = embeddedPost(slug);
  return post ? mergeFallbackArticle(post) : builtInArticle(slug);
}
const listingOf = (posts: JournalPost[] | undefined): JournalPost[] =>
  Array.isArray(posts) && posts.length > 0 ? posts.map(mergeFallbackArticle) : JOURNAL_FALLBACK_POSTS;

/**
 * The journal's state. Every view starts with the built-in articles, and a server's articles replace them once they arrive.
 * The standalone page keeps its URL, so there only `selectArticle` changes what is shown.
 */
export function useJournal(isEmbedded: boolean) {
  const [slug, setSlug] = useState(() => (isEmbedded ? '' : slugFromPath(window.location.pathname)));
  const [posts, setPosts] = useState(() => listingOf(slug ? undefined : embeddedPosts()));
  const [article, setArticle] = useState(() => firstArticle(slug));
  const [loads] = useState(latestOnly);

  useEffect(() => {
    const latest = loads.start();
    const load = async () => {
      if (slug) {
        const post = await journalService.getPost(slug);
        if (post && latest()) setArticle(mergeFallbackArticle(post));
      } else {
        const loaded = await journalService.getPosts();
        if (latest()) setPosts(listingOf(loaded));
      }
    };
    const isComplete = slug ? embeddedPost(slug) : embeddedPosts();
    // After a failure the built-in articles stay.
    if (!isComplete) load().catch(() => {});
    return () => void loads.start();
  }, [slug, loads]);

  function selectArticle(post: JournalPost): void {
    if (isEmbedded) {
      setSlug(post.slug);
      setArticle(firstArticle(post.slug));
    } else {
      // The response for the page's own article must not replace this one.
      loads.start();
      setArticle(post);
    }
  }

  function openListing(): void {
    setSlug('');
    setArticle(undefined);
    setPosts(listingOf(embeddedPosts()));
  }

  return { slug, posts, article, selectArticle, openListing };
}
