import { copyText, downloadFile } from '#/services/lib/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';
import { linkTo } from '../card/linkTo.ts';
import { showsVideo } from '../card/mediaRules.ts';
import type { FeedPostViewerProps } from '../types.ts';

/** Saves the shown item on the device, or opens it beside the app where it cannot be read. */
async function downloadMedia({ post, mediaIndex, onAddToast }: FeedPostViewerProps): Promise<void> {
  const url = resolveMediaUrl(post.mediaUrls[mediaIndex]);
  onAddToast('Saving media to your device...', 'success');
  try {
    const answer = await fetch(url);
    if (!answer.ok) throw new Error(`The media answered ${answer.status}.`);
    const ending = showsVideo(post, url) ? 'mp4' : 'jpg';
    downloadFile(await answer.blob(), `kelumi_${post.creator.id}_${Date.now()}.${ending}`);
    onAddToast('Saved successfully! Check your gallery.', 'success');
  } catch {
    downloadFile(url, 'kelumi_media');
    onAddToast('Media opened in new tab for saving!', 'success');
  }
}

async function copyLink({ post, onAddToast }: FeedPostViewerProps, said: string): Promise<void> {
  try {
    await copyText(linkTo(post));
    onAddToast(said, 'success');
  } catch {
    onAddToast('Failed to copy link', 'gold');
  }
}

/** What the buttons of every viewer do. */
export function viewerHandlers(viewer: FeedPostViewerProps) {
  const { post, onClose, onAddToast, onTipClick, onOpenProfile, onOpenShareModal, onRepost } = viewer;
  return {
    saveMedia: () => (onOpenShareModal ? onOpenShareModal(post) : downloadMedia(viewer)),
    share: () => (onOpenShareModal ? onOpenShareModal(post) : copyLink(viewer, 'Link copied to clipboard!')),
    copyOptions: () => copyLink(viewer, 'Post options copied'),
    tip: () => onTipClick(post.creator, post),
    /** Missing where nobody takes reposts. */
    repost:
      onRepost &&
      (() => {
        onRepost(post);
        onAddToast('Post reposted!', 'success');
      }),
    /** The profile lies below the viewer. */
    openProfile:
      onOpenProfile &&
      (() => {
        onClose();
        onOpenProfile(post.creator);
      }),
  };
}
