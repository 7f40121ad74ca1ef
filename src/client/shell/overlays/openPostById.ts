import { notify } from '#/client/kit/state.ts';
import { StaleAnswer, whileCurrent } from '#/services/accountScope.ts';
import { apiClient } from '#/services/apiClient.ts';
import { normalizePost } from '#/services/normalizePost.ts';
import { postPath } from '#/services/postPath.ts';
import { readData } from '#/services/readData.ts';
import type { FeedPost } from '#/services/records.ts';
import type { PostSummary } from '#/shared/wire/posts.ts';
import { homeFeed, selectPost } from '../stores/homeFeed.ts';
import { openReels, openTab } from '../stores/navigation.ts';
import { openCommentContext } from '../stores/overlays.ts';

const GONE = 'This post could not be opened.';

async function fetchPost(postId: string): Promise<FeedPost> {
  const { post } = readData(await apiClient.get<PostSummary>(postPath(postId)), GONE);
  if (!post) throw new Error(GONE);
  return normalizePost(post);
}

interface Way {
  /** Opens the comments too, at the given one. */
  comments?: boolean;
  commentId?: string | null;
}

/** Shows a post that only its id is known of. Reels open in their own tab. */
export async function openPostById(postId: string, { comments = false, commentId }: Way = {}): Promise<void> {
  if (postId.startsWith('reel_')) return openReels(postId);
  openTab('home');
  const known = homeFeed.get().posts.find(({ id }) => id === postId);
  const wantsComments = comments || Boolean(commentId);
  try {
    const post = known ?? (await whileCurrent(fetchPost(postId)));
    if (!known || !wantsComments) selectPost(post);
    if (wantsComments) openCommentContext(post, commentId);
  } catch (error) {
    if (!(error instanceof StaleAnswer)) notify(GONE, 'error');
  }
}

/** Follows the link to a post with which the app was opened. */
export function openLinkedPost(): void {
  const postId = new URLSearchParams(window.location.search).get('post');
  if (postId) openPostById(postId);
}
