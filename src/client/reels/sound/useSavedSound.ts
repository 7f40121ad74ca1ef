import { useEffect, useState } from 'react';
import { currentUserId, StaleResponse, whileCurrent } from '#/services/accountScope.ts';
import { engage } from '#/services/engage.ts';
import { latestOnly, notify, notifyFailure } from '#/services/lib/index.ts';
import { getSavedSounds } from '#/services/postService.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import {
  isSoundSaved,
  replaceSavedSounds,
  savedSoundsUpdated,
  toggleSavedSound,
  useSavedSounds,
} from '#/services/state/savedSoundsStore.ts';
import type { ReelSound } from './reelSound.ts';

const FAILURE = 'Could not update your saved sounds.';

/** A list that was requested before a save must not overwrite that save. */
const listLoads = latestOnly();

function refreshLibrary(): void {
  if (!currentUserId()) return;
  const isLatest = listLoads.start();
  whileCurrent(getSavedSounds()).then(
    (sounds) => isLatest() && replaceSavedSounds(sounds),
    () => undefined,
  );
}

async function setSaved(sound: ReelSound, saved: boolean): Promise<void> {
  try {
    await whileCurrent(engage(sound.reelId, 'save_sound', { saved }, FAILURE));
  } catch (error) {
    if (!(error instanceof StaleResponse)) notifyFailure(error, FAILURE);
    return;
  }
  listLoads.start();
  if (isSoundSaved(sound.id) !== saved) toggleSavedSound(sound);
  savedSoundsUpdated.send();
  if (saved) notify(`Saved "${sound.title}" to your library`, 'success', { subject: sound.id });
  else notify(`Removed "${sound.title}" from Saved Sounds`, 'gold', { subject: sound.id });
}

/** Whether the sound is in the user's library. The flag comes from the store, so a late response cannot affect another sound. */
export function useSavedSound(sound: ReelSound) {
  const isSaved = useSavedSounds().some(({ id }) => id === sound.id);
  const [isSaving, setSaving] = useState(false);
  useEffect(refreshLibrary, []);

  const toggle = async () => {
    if (isSaving || !requireAccount('Sign in to save sounds.')) return;
    if (!sound.reelId) return notify('This sound is not linked to a published Reel.', 'error');
    setSaving(true);
    await setSaved(sound, !isSaved);
    setSaving(false);
  };
  return { isSaved, isSaving, toggle };
}
