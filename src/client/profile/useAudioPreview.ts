/*
 * Plays at most one sound at a time for each component that uses it. The selected id and URL are
 * the only state: `toggle` and `stop` just change them, and an effect turns each selection into an
 * `Audio` element and tears the previous one down. A natural end, a load error or a refused start
 * clears the selection again, so `selectedId` goes back to undefined without the caller's help.
 */
import { useEffect, useState } from 'react';
import { notify, prepareInline, releaseSource } from '#/services/lib/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';

export interface AudioPreview {
  /** The id of the sound that is playing or starting. */
  selectedId?: string;
  /** Plays a sound from its start instead of any other, or stops it if it is the selected one. */
  toggle(id: string, url: string): void;
  stop(): void;
}

function useAudioPreview(loadFailure: string, refusal: string): AudioPreview {
  const [selected, setSelected] = useState<{ id: string; url: string }>();
  useEffect(() => {
    if (!selected) return;
    const audio = new Audio(resolveMediaUrl(selected.url));
    let isActive = true;
    // A failed load can arrive through both `onerror` and the rejected `play()`. The flag lets
    // only the first through, so one notice appears.
    const end = (failure?: string) => {
      if (!isActive) return;
      isActive = false;
      setSelected(undefined);
      if (failure) notify(failure, 'error');
    };
    audio.onended = () => end();
    audio.onerror = () => end(loadFailure);
    prepareInline(audio, false);
    // The promise also rejects when the browser blocks playback. `audio.error` is null then, which
    // selects the other message.
    audio.play().catch(() => end(audio.error ? loadFailure : refusal));
    return () => {
      // Cleared before the release, so that a late event or rejection from this element cannot
      // deselect the sound that replaced it.
      isActive = false;
      releaseSource(audio);
    };
  }, [selected, loadFailure, refusal]);
  return {
    selectedId: selected?.id,
    toggle: (id, url) => setSelected(selected?.id === id ? undefined : { id, url }),
    stop: () => setSelected(undefined),
  };
}

export const useSoundPreview = (): AudioPreview =>
  useAudioPreview(
    'This sound could not be loaded. Try again when your connection is stable.',
    'Could not play this sound. Tap to try again.',
  );

/** Plays a profile's audio introduction. */
export function useIntroPlayer(url: string) {
  const { selectedId, toggle, stop } = useAudioPreview('Could not play audio introduction', 'Tap again to allow audio playback');
  return { isPlaying: selectedId !== undefined, toggle: () => toggle('intro', url), stop };
}
