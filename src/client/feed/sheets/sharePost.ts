import { currentUserId } from '#/services/accountScope.ts';
import { engage } from '#/services/engage.ts';
import { copyText, type ShareChannel, shareVia } from '#/services/lib/index.ts';
import { linkTo, sharedPost } from '../card/linkTo.ts';
import { trackEngagement } from '../card/trackEngagement.ts';
import type { CardSheetProps } from './CardSheets.tsx';

export type ShareTarget = 'External apps' | 'WhatsApp' | 'Messages' | 'Stories';

type SharedCard = Pick<CardSheetProps, 'post' | 'onClose' | 'onAddToast' | 'onShared'>;

/** Tells the server of a member's share and shows the number that it comes to. */
async function syncShareCount({ post, onShared }: SharedCard): Promise<void> {
  trackEngagement(post, 'share');
  if (!currentUserId()) return;
  try {
    const { shares } = await engage(post.id, 'share', {});
    onShared((count) => (typeof shares === 'number' ? shares : count + 1));
  } catch (error) {
    console.warn('[KELUMI] Share count could not be synced.', error);
  }
}

export async function sharePost(card: SharedCard, target: ShareTarget): Promise<void> {
  const { post, onClose, onAddToast } = card;
  const road: ShareChannel = target === 'WhatsApp' || target === 'Messages' ? target : 'system';
  onClose();
  try {
    const outcome = await shareVia(road, sharedPost(post));
    if (outcome === 'dismissed') return;
    if (outcome === 'copied') onAddToast('Share link copied. You can paste it into another app.', 'success');
  } catch {
    return onAddToast('Could not open sharing. Try Copy link instead.', 'error');
  }
  syncShareCount(card);
  if (target !== 'External apps') onAddToast(`Ready to share via ${target}`, 'gold');
}

export async function copyPostLink(card: SharedCard): Promise<void> {
  try {
    await copyText(linkTo(card.post));
  } catch {
    return card.onAddToast('Could not copy the link. Please try again.', 'error');
  }
  card.onClose();
  syncShareCount(card);
  card.onAddToast('Post link copied to clipboard', 'success');
}
