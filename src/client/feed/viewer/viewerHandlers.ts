/*
 * Builds the handlers for saving, sharing, tipping, reposting and opening the author's profile
 * from the viewer's props. They hold no state, so a component can build a new set on each render.
 * Saving and sharing both go to the share modal if the card supplied one, and otherwise fall back
 * to a download and a copied link.
 */
import { copyAndNotify, downloadFile, notify, readFile } from '#/services/lib/index.ts';
import { repostPost } from '#/services/state/engagement/localPosts.ts';
import { openProfile } from '#/services/state/navigation.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { asOriginal } from '#/services/state/posts.ts';
import { openTip } from '#/services/state/tip.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { linkTo } from '../card/linkTo.ts';
import { showsVideo } from '../card/mediaRules.ts';
import type { FeedPostViewerProps } from './types.ts';

/** Downloads the current item. If it cannot be fetched, opens it in a new tab. */
async function downloadMedia({ post, mediaIndex }: FeedPostViewerProps): Promise<void> {
  const url = resolveMediaUrl(post.mediaUrls[mediaIndex]);
  notify('Saving media to your device...', 'success', { subject: 'save' });
  try {
    const extension = showsVideo(post, url) ? 'mp4' : 'jpg';
    // The file is read completely before the download starts, so a failed read ends in the catch
    // below, which passes the plain URL instead.
    downloadFile(await readFile(url), `kelumi_${post.creator.id}_${Date.now()}.${extension}`);
    notify('Saved successfully! Check your gallery.', 'success', { subject: 'save' });
  } catch {
    downloadFile(url, 'kelumi_media');
    notify('Media opened in new tab for saving!', 'success', { subject: 'save' });
  }
}

/** Button handlers shared by the three views. */
export function viewerHandlers(viewer: FeedPostViewerProps) {
  const { post, onClose, onOpenShareModal } = viewer;
  return {
    saveMedia: () => (onOpenShareModal ? onOpenShareModal(post) : downloadMedia(viewer)),
    share: () =>
      onOpenShareModal ? onOpenShareModal(post) : copyAndNotify(linkTo(post), 'Link copied to clipboard!', 'Failed to copy link'),
    tip: () => openTip(post.creator, asOriginal(post)),
    repost() {
      // Stops here when `requireAccount` returns false, so neither the repost nor its toast
      // happens.
      if (!requireAccount('Sign in to repost.')) return;
      repostPost(post);
      // The viewer reposts without a sheet, which would carry this note.
      notify('Post reposted! Only you see it, until your feed reloads.', 'success');
    },
    openProfile() {
      // The viewer would cover the profile.
      onClose();
      openProfile(post.creator);
    },
  };
}
