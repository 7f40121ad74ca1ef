import { isLocalPost } from '#/services/blankPost.ts';
import type { FeedPost } from '#/services/records.ts';
import { postLink } from '#/services/state/appLinks.ts';

type Linked = Pick<FeedPost, 'id' | 'caption' | 'parentPostId'>;

/** The URL to share. Reposts and quotes exist only on this device, so they link to the original post. */
export const linkTo = ({ id, parentPostId }: Linked): string => postLink((isLocalPost(id) && parentPostId) || id);

/** The payload for sharing a post with another app. */
export const sharedPost = (post: Linked) => ({
  title: 'Kelumi',
  text: post.caption.trim() || 'Check out this post on Kelumi',
  url: linkTo(post),
});
