// Progress that is only shown: nothing is sent from here.
import { actingCreator } from '../actingCreator.ts';
import { findPost, homeFeed, patchPost } from '../homeFeed.ts';
import { beginUpload, endUpload, setUploadProgress, showFeedNotice, type UploadCard } from '../publishing.ts';

const TICK_MS = 100;

/** Counts to 100 in equal steps, for as long as `show` wants to hear more. */
function countUp(steps: number, show: (progress: number) => boolean): void {
  let step = 0;
  const timer = setInterval(() => {
    step += 1;
    if (!show(Math.min(100, (100 * step) / steps)) || step >= steps) clearInterval(timer);
  }, TICK_MS);
}

/** Takes a post that was not published through its progress once more. */
export function retryUpload(postId: string): void {
  const draft = () => findPost(homeFeed.get().posts, postId);
  if (!draft()) return;
  patchPost(postId, { uploadStatus: 'uploading', uploadProgress: 0 });
  countUp(65, (uploadProgress) => {
    const post = draft();
    if (post?.uploadStatus !== 'uploading') return false;
    if (uploadProgress < 100) patchPost(postId, { uploadProgress });
    else {
      patchPost(postId, { uploadStatus: undefined, uploadProgress: undefined });
      const message = post.isEcommerce ? 'Product post published' : 'Post published to feed';
      showFeedNotice({ message, type: 'upload', avatars: [actingCreator().avatar], targetPostId: postId });
    }
    return true;
  });
}

export const failUpload = (postId: string): void => patchPost(postId, { uploadStatus: 'failed' });

const CARD_STAYS_MS = 500;

/** Accompanies a reaction reel that the Reels tab has published already. */
export function showReelUpload(reel: Omit<UploadCard, 'id'>): void {
  const id = `upload_${Date.now()}`;
  beginUpload({ ...reel, id });
  countUp(35, (progress) => {
    setUploadProgress(progress);
    if (progress >= 100) setTimeout(endUpload, CARD_STAYS_MS);
    return true;
  });
}
