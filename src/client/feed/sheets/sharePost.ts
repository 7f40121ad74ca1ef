import { currentUserId } from '#/services/accountScope.ts';
import { engage } from '#/services/engage.ts';
import { copyAndNotify, notify, type ShareChannel, shareVia } from '#/services/lib/index.ts';
import { originalId, updatePost } from '#/services/state/posts.ts';
import { linkTo, sharedPost } from '../card/linkTo.ts';
import { trackEngagement } from '../card/trackEngagement.ts';
import type { CardSheetProps } from './types.ts';

export type ShareTarget = 'External apps' | 'WhatsApp' | 'Messages' | 'Stories';

type SharedCard = Pick<CardSheetProps, 'post' | 'onClose'>;

/** Records a signed-in user's share and adopts the server's count. */
async function syncShareCount({ post }: SharedCard): Promise<void> {
  trackEngagement(post, 'share');
  if (!currentUserId()) return;
  try {
    const { shares } = await engage(originalId(post), 'share', {});
    updatePost(originalId(post), typeof shares === 'number' ? { shares } : (current) => ({ shares: current.shares + 1 }));
  } catch (error) {
    console.warn('[KELUMI] Share count could not be synced.', error);
  }
}

export async function sharePost(card: SharedCard, target: ShareTarget): Promise<void> {
  const { post, onClose } = card;
  const channel: ShareChannel = target === 'WhatsApp' || target === 'Messages' ? target : 'system';
  onClose();
  try {
    const outcome = await shareVia(channel, sharedPost(post));
    if (outcome === 'dismissed') return;
    if (outcome === 'copied') notify('Share link copied. You can paste it into another app.', 'success');
  } catch {
    return notify('Could not open sharing. Try Copy link instead.', 'error');
  }
  syncShareCount(card);
  if (target !== 'External apps') notify(`Ready to share via ${target}`, 'gold');
}

export async function copyPostLink(card: SharedCard): Promise<void> {
  const failure = 'Could not copy the link. Please try again.';
  if (!(await copyAndNotify(linkTo(card.post), 'Post link copied to clipboard', failure))) return;
  card.onClose();
  syncShareCount(card);
}
