import { useRef, useState } from 'react';
import { onAccountChange } from '#/services/accountScope.ts';
import type { ReelItem } from '#/services/records.ts';
import { isNearEnd, logProgress } from './watchLog.ts';

/** A short video loops right after its completion, so the card would only flash. */
const MIN_SUPPORT_CARD_MS = 3000;

/** The support card shows once a visit, after the first reel that is watched to the end. */
let wasSupportShown = false;
onAccountChange(() => {
  wasSupportShown = false;
});

/** Logs a reel's progress, and decides when the "Watch Next" and support cards show. */
export function useReelEnding(reel: ReelItem, { isActive, isOwn }: { isActive: boolean; isOwn: boolean }) {
  const [isEnding, setIsEnding] = useState(false);
  const [showsSupport, setShowsSupport] = useState(false);
  const supportShownAt = useRef(0);
  if (!isActive && (isEnding || showsSupport)) {
    setIsEnding(false);
    setShowsSupport(false);
  }

  const onProgress = (seconds: number, duration: number) => {
    const event = logProgress(reel, seconds, duration);
    setIsEnding(isNearEnd(seconds, duration));
    if (event === 'reel_replay' && performance.now() - supportShownAt.current >= MIN_SUPPORT_CARD_MS) setShowsSupport(false);
    if (event !== 'reel_complete' || isOwn || wasSupportShown) return;
    wasSupportShown = true;
    supportShownAt.current = performance.now();
    setShowsSupport(true);
  };
  return { isEnding, showsSupport, hideSupport: () => setShowsSupport(false), onProgress };
}
