import { postLink } from '#/services/lib/index.ts';
import type { FeedPost } from '#/services/records.ts';
import { isLocalPost } from '#/services/state/engagement/localPosts.ts';

type Linked = Pick<FeedPost, 'id' | 'caption' | 'parentPostId'>;

/** The address of a post. Reposts and quotes are on this device only, so theirs leads to the post that they are about. */
export const linkTo = ({ id, parentPostId }: Linked): string => postLink((isLocalPost(id) && parentPostId) || id);

/** A post as it is handed to another app. */
export const sharedPost = (post: Linked) => ({
  title: 'Kelumi',
  text: post.caption.trim() || 'Check out this post on Kelumi',
  url: linkTo(post),
});
