import { Ban, Ellipsis, EyeOff, Flag, Pencil, Trash2, VolumeX } from 'lucide-react';
import { relationshipTarget } from '#/client/common/creatorMatch.ts';
import { IconButton, Menu, type MenuItem } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { dismissActionNotification } from '#/services/state/actionNotices.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { relationshipStore } from '#/services/state/relationshipStore.ts';
import { openReelSheet, setReelFlag } from '../reelsScreen.ts';
import { reportReelEvent } from '../watchLog.ts';

const CREATOR_HIDDEN = {
  mute: 'Creator muted. Their Reels will be hidden from this feed.',
  block: 'Creator blocked. Their Reels will be hidden from this feed.',
};

function hideReel(reel: ReelItem): void {
  setReelFlag('hiddenReelIds', reel.id, true);
  reportReelEvent('reel_hide', reel);
  notify('We’ll show you fewer Reels like this.');
}

async function hideCreator(action: 'mute' | 'block', reel: ReelItem): Promise<void> {
  if (!(await relationshipStore[action](relationshipTarget(reel.creator), reel.creator.name))) return;
  setReelFlag('hiddenReelIds', reel.id, true);
  dismissActionNotification();
  notify(CREATOR_HIDDEN[action]);
}

/** The owner edits and deletes; everyone else hides, mutes, blocks and reports. */
export function ReelOptions({ reel, isOwn }: { reel: ReelItem; isOwn: boolean }) {
  const items: MenuItem[] = isOwn
    ? [
        { label: 'Edit Reel caption', icon: Pencil, onSelect: () => openReelSheet('edit', reel) },
        { label: 'Delete Reel', icon: Trash2, danger: true, onSelect: () => openReelSheet('delete', reel) },
      ]
    : [
        { label: 'Not interested', icon: EyeOff, onSelect: () => hideReel(reel) },
        { label: 'Mute creator', icon: VolumeX, onSelect: () => hideCreator('mute', reel) },
        { label: 'Block creator', icon: Ban, onSelect: () => hideCreator('block', reel) },
        {
          label: 'Report Reel',
          icon: Flag,
          danger: true,
          onSelect: () => requireAccount('Sign in to report Reels.') && openReelSheet('report', reel),
        },
      ];
  return (
    <Menu items={items} trigger={<IconButton label="Reel options" icon={Ellipsis} variant="glass" className="pointer-events-auto" />} />
  );
}
