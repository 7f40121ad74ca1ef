import type { PostRecord, PostSummary } from '#/shared/wire/posts.ts';
import { StaleResponse, whileCurrent } from '../accountScope.ts';
import { apiClient } from '../api/apiClient.ts';
import { postPath } from '../api/postPath.ts';
import { readData } from '../api/readData.ts';
import { notify } from '../lib/index.ts';
import { normalizePost } from '../normalizePost.ts';
import { toReel } from './engagement/openPortfolioItem.ts';
import { findPost, homeFeed, selectPost } from './homeFeed.ts';
import { openReels, openTab } from './navigation.ts';
import { openCommentContext } from './overlays.ts';
import { putReelFirst } from './reels.ts';

const GONE = 'This post could not be opened.';

async function fetchPost(postId: string): Promise<PostRecord> {
  const { post } = readData(await apiClient.get<PostSummary>(postPath(postId)), GONE);
  if (!post) throw new Error(GONE);
  return post;
}

/** An older reel is not on the first page of the Reels tab: it is put there. */
function showReel(post: PostRecord): void {
  const reel = toReel({ id: post.id, type: 'video' }, post);
  if (!reel) throw new Error(GONE);
  putReelFirst(reel);
  openReels(reel.id);
}

interface Way {
  /** Opens the comments too, at the given one. */
  comments?: boolean;
  commentId?: string | null;
}

/** Shows a post that only its id is known of. Reels open in their own tab. */
export async function openPostById(postId: string, { comments = false, commentId }: Way = {}): Promise<void> {
  openTab('home');
  const known = findPost(homeFeed.get().posts, postId);
  const wantsComments = comments || Boolean(commentId);
  try {
    let post = known;
    if (!post) {
      const record = await whileCurrent(fetchPost(postId));
      if (record.postType === 'reel') return showReel(record);
      post = normalizePost(record);
    }
    if (!known || !wantsComments) selectPost(post);
    if (wantsComments) openCommentContext(post, commentId);
  } catch (error) {
    if (!(error instanceof StaleResponse)) notify(GONE, 'error');
  }
}

/** Follows the link to a post with which the app was opened. */
export function openLinkedPost(): void {
  const postId = new URLSearchParams(window.location.search).get('post');
  if (postId) openPostById(postId);
}
