import { createContext, type ReactNode, useContext, useEffect, useId } from 'react';
import { holdPlayback, playbackHolds } from '#/services/lib/playback.ts';
import { useStore } from '#/services/lib/store.ts';

const CoverId = createContext('');

/** Wraps the content of an overlay that hides the page. Feed media behind it pauses while it is open. */
export function Cover({ open, children }: { open: boolean; children: ReactNode }) {
  const id = useId();
  useEffect(() => (open ? holdPlayback(id) : undefined), [open, id]);
  return <CoverId value={id}>{children}</CoverId>;
}

/** Whether feed media at this place must pause, because it is hidden or because a microphone would record it. */
export function useIsHeld(): boolean {
  const cover = useContext(CoverId);
  return useStore(playbackHolds, ({ holds }) => holds.some((hold) => hold.cover === '') || (holds.at(-1)?.cover ?? '') !== cover);
}
