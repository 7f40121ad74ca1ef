// Simulated upload progress. This module sends no requests.

import { actingCreator } from '../actingCreator.ts';
import { findPost, homeFeed } from '../homeFeed.ts';
import { updatePost } from '../posts.ts';
import { showFeedNotice } from '../publishing.ts';

const TICK_MS = 100;

/** Counts to 100 in equal steps; stops early if `show` returns false. */
function countUp(steps: number, show: (progress: number) => boolean): void {
  let step = 0;
  const timer = setInterval(() => {
    step += 1;
    if (!show(Math.min(100, (100 * step) / steps)) || step >= steps) clearInterval(timer);
  }, TICK_MS);
}

/** Replays the progress animation of a failed upload, then marks the post as published. */
export function retryUpload(postId: string): void {
  const draft = () => findPost(homeFeed.get().posts, postId);
  if (!draft()) return;
  updatePost(postId, { uploadStatus: 'uploading', uploadProgress: 0 });
  countUp(65, (uploadProgress) => {
    const post = draft();
    if (post?.uploadStatus !== 'uploading') return false;
    if (uploadProgress < 100) updatePost(postId, { uploadProgress });
    else {
      updatePost(postId, { uploadStatus: undefined, uploadProgress: undefined });
      const message = post.isEcommerce ? 'Product post published' : 'Post published to feed';
      showFeedNotice({ message, type: 'upload', avatars: [actingCreator().avatar], targetPostId: postId });
    }
    return true;
  });
}

export const failUpload = (postId: string): void => updatePost(postId, { uploadStatus: 'failed' });
