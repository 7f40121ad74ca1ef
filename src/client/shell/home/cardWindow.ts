// Which entries of a long feed are rendered. The others are empty boxes of the same height.
import { startTransition, useEffect, useState } from 'react';
import { placeIn } from '#/services/state/feedScroll.ts';

/** The most entries rendered at once. A page of posts with its suggestions fits. */
const WINDOW_SIZE = 32;

/** The keys of the entries to render around the one at `centre`, nearest first. */
function windowAround(keys: string[], centre: number): string[] {
  const start = Math.max(0, Math.min(centre - WINDOW_SIZE / 2, keys.length - WINDOW_SIZE));
  return keys
    .slice(start, start + WINDOW_SIZE)
    .map((key, index) => ({ key, distance: Math.abs(start + index - centre) }))
    .sort((a, b) => a.distance - b.distance)
    .map(({ key }) => key);
}

/**
 * Renders the entry that scrolled into view last and its neighbours at once, and the rest of the window around it one by one
 * in the background. Starts where the user left Home.
 */
export function useCardWindow(keys: string[]) {
  const [centre, setCentre] = useState(() => Math.max(0, keys.indexOf(placeIn(keys) ?? '')));
  const [rendered, setRendered] = useState<string[]>([]);
  // The list may have become shorter.
  const at = Math.min(centre, keys.length - 1);
  const shown = new Set([...rendered, ...keys.slice(Math.max(0, at - 1), at + 2)]);

  useEffect(() => {
    const wanted = windowAround(keys, at);
    const missing = wanted.filter((key) => !rendered.includes(key));
    if (missing.length === 0) return;
    const isNeighbour = (key: string) => Math.abs(keys.indexOf(key) - at) <= 1;
    const added = [...missing.filter(isNeighbour), ...missing.filter((key) => !isNeighbour(key)).slice(0, 1)];
    const next = wanted.filter((key) => rendered.includes(key) || added.includes(key));
    // A frame in between, so that the cards on screen are painted first and scrolling stays smooth.
    const frame = requestAnimationFrame(() => startTransition(() => setRendered(next)));
    return () => cancelAnimationFrame(frame);
  }, [keys, at, rendered]);

  return { shown, onEnter: setCentre };
}
