import { type ApiError, apiClient, apiOrigin, type Envelope } from './api/apiClient.ts';
import { readEnvelope } from './api/envelope.ts';
import { isNoEndpoint, lookUp } from './api/lookUp.ts';
import { ApiFailure, readData } from './api/readData.ts';

export interface JournalPost {
  id: string;
  title: string;
  slug: string;
  category: string;
  excerpt: string;
  /** See `renderJournalMarkdown` for the dialect. */
  bodyMarkdown: string;
  /** The page's title and description, where they differ from the article's. */
  seoTitle?: string;
  seoDescription?: string;
  coverImageUrl?: string;
  authorName?: string;
  /** Epoch milliseconds or a date string. */
  publishedAt: number | string | null;
  updatedAt: number;
}

export interface JournalComment {
  id: string;
  authorId: string;
  authorName: string;
  /** Without "@". */
  username: string;
  avatarUrl: string | null;
  body: string;
  /** Epoch milliseconds or a date string. */
  createdAt: number | string;
  canReceiveTips: boolean;
}

/** Empty when the API serves the articles. */
const articlesOrigin: string = (import.meta.env.VITE_JOURNAL_API_ORIGIN ?? '').trim().replace(/\/$/, '');

/** Articles are public and may come from another host, so this sends no session token, unlike `apiClient`. */
async function getPublic<Data>(url: string): Promise<Envelope<Data>> {
  const response = await fetch(new URL(url, apiOrigin()), { headers: { Accept: 'application/json' }, cache: 'no-store' });
  return readEnvelope<Data>(response, await response.text(), 'Invalid JSON response from server');
}

const POSTS = '/api/blog/posts';
const postPath = (slug: string) => `${POSTS}/${encodeURIComponent(slug)}`;
const commentsPath = (slug: string) => `${postPath(slug)}/comments`;

const getArticles = async <Data>(path: string): Promise<Data | null> =>
  readData(await lookUp<Data>(articlesOrigin + path, getPublic), 'The journal could not be loaded.');

export const UNAVAILABLE = 'The discussion is temporarily unavailable.';

/** The editorial journal. Its routes are optional: without them the client shows its built-in articles. */
export const journalService = {
  getPosts: async () => (await getArticles<{ posts?: JournalPost[] }>(POSTS))?.posts,
  getPost: async (slug: string) => (await getArticles<{ post?: JournalPost }>(postPath(slug)))?.post,

  /** Newest first. Empty if the server refuses; throws only if it has no discussions or cannot be reached. */
  async getComments(slug: string): Promise<JournalComment[]> {
    const response = await lookUp<{ comments?: JournalComment[] }>(commentsPath(slug));
    if (isNoEndpoint(response.error)) throw new ApiFailure(UNAVAILABLE);
    const { comments } = response.data ?? (response as { comments?: JournalComment[] });
    return Array.isArray(comments) ? comments : [];
  },

  async postComment(slug: string, body: string): Promise<JournalComment> {
    const response = await apiClient.post<{ comment?: JournalComment }>(commentsPath(slug), { body });
    const { comment } = response.data ?? (response as { comment?: JournalComment });
    if (comment) return comment;
    const { error } = response;
    if (isNoEndpoint(error)) throw new ApiFailure(UNAVAILABLE);
    const { message, code } = Object(error) as ApiError;
    throw new ApiFailure(message || 'Sign in to join the discussion.', code);
  },
};
