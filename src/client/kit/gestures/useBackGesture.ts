import { useEffect, useEffectEvent, useId } from 'react';
import { closeLevel, openLevel } from './backLevels.ts';

/**
 * While active, Back calls `onBack` instead of leaving the page, whether it is a button, a key or a swipe. The kit's overlays have this
 * built in. For a screen of several steps, pass how many of them Back can undo. Zero keeps its place below whatever opens later.
 */
export function useBackGesture(presses: boolean | number, onBack: () => void): void {
  const id = useId();
  const handleBack = useEffectEvent(onBack);
  useEffect(() => {
    if (presses === false) closeLevel(id);
    else openLevel(id, { presses: Number(presses), onBack: () => handleBack() });
  }, [id, presses]);
  useEffect(() => () => closeLevel(id), [id]);
}
