// Simulated upload progress. This module sends no requests.

import { actingCreator } from '../actingCreator.ts';
import { findPost, homeFeed } from '../homeFeed.ts';
import { updatePost } from '../posts.ts';
import { showFeedNotice } from '../publishing.ts';

const TICK_MS = 100;
/**
 * 65 ticks of 100 ms make the replay last about 6.5 seconds.
 */
const STEPS = 65;

/** Replays the progress animation of a failed upload, then marks the post as published. */
export function retryUpload(postId: string): void {
  // Read again on each tick, because the post can be changed or removed meanwhile.
  const draft = () => findPost(homeFeed.get().posts, postId);
  if (!draft()) return;
  updatePost(postId, { uploadStatus: 'uploading', uploadProgress: 0 });
  let step = 0;
  const timer = setInterval(() => {
    const post = draft();
    step += 1;
    // Stops the timer when the post is gone or `failUpload` has changed its status.
    if (post?.uploadStatus !== 'uploading') return clearInterval(timer);
    // Step 13 shows 20%, step 64 about 98%; step 65 falls through and clears both upload fields.
    if (step < STEPS) return updatePost(postId, { uploadProgress: (100 * step) / STEPS });
    clearInterval(timer);
    updatePost(postId, { uploadStatus: undefined, uploadProgress: undefined });
    const message = post.isEcommerce ? 'Product post published' : 'Post published to feed';
    showFeedNotice({ message, type: 'upload', avatars: [actingCreator().avatar], targetPostId: postId });
  }, TICK_MS);
}

export const failUpload = (postId: string): void => updatePost(postId, { uploadStatus: 'failed' });
