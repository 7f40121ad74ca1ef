// Shows a post that the server has committed, without waiting for a list to be reloaded.
import { isBrowsing } from '#/client/common/isBrowsing.ts';
import { blankPost } from '#/services/blankPost.ts';
import { notify, notifyFailure } from '#/services/lib/index.ts';
import { editCaption } from '#/services/postService.ts';
import type { CreatorProfile, FeedPost, ReelItem } from '#/services/records.ts';
import { actingCreator } from '#/services/state/actingCreator.ts';
import { showPublishedPost } from '#/services/state/homeFeed.ts';
import { navigation, openReels } from '#/services/state/navigation.ts';
import { updatePost } from '#/services/state/posts.ts';
import { showFeedNotice, showUploadStatus } from '#/services/state/publishing.ts';
import { putReelFirst } from '#/services/state/reels.ts';
import type { MediaKind, PostRecord } from '#/shared/wire/posts.ts';
import type { PublishPayload } from './payload.ts';
import type { UploadedPostMedia } from './uploadMedia.ts';

export interface Committed {
  id: string;
  media: UploadedPostMedia;
  /** Only the response to a first create request has these two. */
  creator?: CreatorProfile;
  mediaType?: MediaKind;
  /** The post as the server has it, if an earlier request may have stored it before the user changed the details. */
  stored?: PostRecord;
  /** The publish failed, but the read-back found the post. */
  wasReconciled: boolean;
}

function sharedFields(payload: PublishPayload, { id, media, creator = actingCreator(), mediaType = payload.mediaType }: Committed) {
  const { caption, category, allowSoundReuse, seriesInfo, location } = payload;
  return {
    id,
    ...media,
    mediaType,
    caption,
    category,
    allowSoundReuse,
    seriesInfo,
    location,
    creator: { ...creator, videoAvatarUrl: creator.videoAvatarUrl ?? null },
    createdAt: Date.now(),
    __localPublished: true,
  };
}

function showReel(payload: PublishPayload, committed: Committed): void {
  const reel: ReelItem = {
    ...sharedFields(payload, committed),
    likesCount: 0,
    bookmarkCount: 0,
    commentsCount: 0,
    sharesCount: 0,
    viewsCount: 0,
    isBookmarkedByMe: false,
    videoUrl: committed.media.mediaUrls[0] ?? '',
    categories: payload.categories.length > 0 ? payload.categories : ['General'],
    musicTitle: 'Original Sound',
  };
  putReelFirst(reel);
  // The banner is enough. Reels opens at its first reel, which is this one.
  if (!isBrowsing()) return;
  if (committed.wasReconciled) navigation.set({ initialReel: { id: reel.id } });
  else openReels(reel.id);
}

/** As the server stores it. The card adds the sign and the commas. */
const plainPrice = (typed?: string) => typed?.replace(/[^\d.]/g, '');

function showPost(payload: PublishPayload, committed: Committed): void {
  const fields = sharedFields(payload, committed);
  const { isEcommerce } = payload;
  const ecommercePrice = plainPrice(payload.ecommercePrice);
  const post: FeedPost = blankPost({ ...fields, isEcommerce, ecommercePrice, location: fields.location || fields.creator.location });
  if (committed.wasReconciled) return void showPublishedPost(post, 'Published post will appear after the next feed refresh');
  showPublishedPost(post, 'Post published, but feed refresh failed');
  if (navigation.get().tab === 'home') {
    // The post is on screen, and the banner would cover it.
    notify(isEcommerce ? 'Your product post is live.' : 'Your post is live on Kelumi.');
  } else {
    const message = isEcommerce ? 'Product post published' : 'Post published to feed';
    showFeedNotice({ message, type: 'upload', avatars: [post.creator.avatar], targetPostId: post.id });
  }
}

function asStored(payload: PublishPayload, stored: PostRecord): PublishPayload {
  const { caption, category, allowSoundReuse, isEcommerce, ecommercePrice, seriesInfo } = stored;
  return { ...payload, caption, category, allowSoundReuse, isEcommerce, ecommercePrice, seriesInfo, location: stored.place ?? '' };
}

/** Saves what the user corrected after an earlier request had stored the post. A published price is final. */
async function saveCorrections(submitted: PublishPayload, { id, stored }: Committed): Promise<void> {
  if (!stored) return;
  if (Number(plainPrice(submitted.ecommercePrice) ?? 0) !== Number(stored.ecommercePrice ?? 0)) {
    notify('Your post was already published, so its price was not changed.', 'info');
  }
  const caption = submitted.caption.trim();
  if (caption === stored.caption.trim()) return;
  const failure = 'Could not update this post.';
  try {
    await editCaption(id, caption, failure);
    updatePost(id, { caption });
  } catch (error) {
    notifyFailure(error, failure);
  }
}

export function showCommitted(submitted: PublishPayload, committed: Committed): void {
  const payload = committed.stored ? asStored(submitted, committed.stored) : submitted;
  const isVideo = (committed.mediaType ?? payload.mediaType) === 'video';
  // Other posts are announced by `showPost`.
  if (payload.type === 'reels' || committed.wasReconciled)
    showUploadStatus(isVideo ? 'VIDEO UPLOADED SUCCESSFULLY' : 'POST UPLOADED SUCCESSFULLY');
  if (payload.type === 'reels') showReel(payload, committed);
  else showPost(payload, committed);
  saveCorrections(submitted, committed);
}
