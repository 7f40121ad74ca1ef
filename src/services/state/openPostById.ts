import type { PostRecord } from '#/shared/wire/posts.ts';
import { StaleResponse, whileCurrent } from '../accountScope.ts';
import { isNotFound } from '../api/lookUp.ts';
import { getEngagement } from '../engage.ts';
import { notify } from '../lib/index.ts';
import { normalizePost } from '../normalizePost.ts';
import { reportGone } from '../postGone.ts';
import { getPost } from '../postService.ts';
import { readReels } from '../reelsService.ts';
import { findPost, homeFeed, selectPost } from './homeFeed.ts';
import { navigation, openHomeForPost, openReels } from './navigation.ts';
import { openCommentContext } from './overlays.ts';
import { updatePost } from './posts.ts';
import { putReelFirst } from './reels.ts';

const OPEN_FAILURE = 'This post could not be opened.';
const ORIGINAL_SOUND = 'Original Sound';

/** Puts the reel first, because the first page of the Reels tab may not include it. One that Back leads to is listed, and stays in place. */
function showReel(post: PostRecord): void {
  const { mediaType, mediaUrls, likes, shares, audioTrack } = post;
  const [reel] = readReels([
    {
      ...post,
      videoUrl: mediaType === 'video' ? mediaUrls[0] : '',
      likesCount: likes,
      sharesCount: shares,
      location: post.place,
      musicTitle: audioTrack?.title ? `${audioTrack.title} - ${audioTrack.artist || ORIGINAL_SOUND}` : ORIGINAL_SOUND,
    },
  ]);
  if (!reel) throw new Error(OPEN_FAILURE);
  if (!navigation.get().places.some(({ initialReel }) => initialReel?.id === reel.id)) putReelFirst(reel);
  openReels(reel.id);
}

/** The feed can have loaded the post before the like or comment whose notification opens it. */
function refreshCounts(postId: string): void {
  whileCurrent(getEngagement(postId)).then(
    ({ likes, commentsCount }) => updatePost(postId, { likes, commentsCount }),
    () => undefined,
  );
}

interface OpenPostOptions {
  /** Also opens the comments. `commentId` implies this and highlights that comment. */
  comments?: boolean;
  commentId?: string | null;
}

/**
 * Opens a post on Home, or a reel on the Reels tab, fetching it if necessary. Gives up if the user goes elsewhere meanwhile. Comments of
 * a post that is loaded open on top of the current screen. Resolves to false if trying again may help.
 */
export async function openPostById(postId: string, { comments = false, commentId }: OpenPostOptions = {}): Promise<boolean> {
  const known = findPost(homeFeed.get().posts, postId);
  const wantsComments = comments || Boolean(commentId);
  if (known) refreshCounts(postId);
  if (known && wantsComments) {
    openCommentContext(known, commentId);
    return true;
  }
  // A reel loads behind the current screen, so that Home does not flash before it.
  if (!postId.startsWith('reel_')) openHomeForPost();
  const { places, areNotificationsOpen } = navigation.get();
  try {
    let post = known;
    if (!post) {
      const record = await whileCurrent(getPost(postId));
      if (!record) throw new Error(OPEN_FAILURE);
      if (navigation.get().places !== places) return true;
      if (record.postType === 'reel') {
        // The notifications close while the reel loads, but Back leads to them.
        navigation.set({ areNotificationsOpen });
        showReel(record);
        return true;
      }
      post = normalizePost(record);
    }
    selectPost(post);
    if (wantsComments) openCommentContext(post, commentId);
    return true;
  } catch (error) {
    if (isNotFound(error)) reportGone(postId);
    else if (!(error instanceof StaleResponse)) notify(OPEN_FAILURE, 'error');
    return isNotFound(error);
  }
}
