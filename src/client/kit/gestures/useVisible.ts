import { type RefObject, useEffect, useEffectEvent, useState } from 'react';

type Listener = (entry: IntersectionObserverEntry) => void;

interface Watch {
  observer: IntersectionObserver;
  listeners: Map<Element, Set<Listener>>;
}

/** One observer for each set of thresholds, however many cards are on the page. */
const watches = new Map<string, Watch>();

/** Calls `listener` whenever the element crosses a threshold, without re-rendering. Returns the unsubscribe function. */
export function watchVisible(element: Element, thresholds: number[], listener: Listener, margin = '0px'): () => void {
  const key = `${thresholds} ${margin}`;
  let watch = watches.get(key);
  if (!watch) {
    const listeners: Watch['listeners'] = new Map();
    const observer = new IntersectionObserver(
      (entries) => {
        for (const entry of entries) for (const callback of listeners.get(entry.target) ?? []) callback(entry);
      },
      { threshold: thresholds, rootMargin: margin },
    );
    watch = { observer, listeners };
    watches.set(key, watch);
  }
  const { observer, listeners } = watch;
  const elementListeners = listeners.get(element) ?? new Set();
  elementListeners.add(listener);
  listeners.set(element, elementListeners);
  // Observing again triggers the initial callback, which a second listener would otherwise miss.
  observer.unobserve(element);
  observer.observe(element);
  return () => {
    elementListeners.delete(listener);
    if (elementListeners.size > 0) return;
    listeners.delete(element);
    observer.unobserve(element);
    if (listeners.size === 0) {
      observer.disconnect();
      watches.delete(key);
    }
  };
}

interface VisibleOptions {
  /** How much of the element must be on screen, from 0 (any part) to 1. */
  ratio?: number;
  /** The ratios at which visibility is re-evaluated. Defaults to `[ratio]`. */
  thresholds?: number[];
  /** The observer's root margin: "600px 0px" counts an element as visible before it scrolls in. */
  margin?: string;
  onIntersect?: Listener;
}

/** Whether an element is on screen. */
export function useVisible(
  ref: RefObject<Element | null>,
  { ratio = 0, thresholds, margin = '0px', onIntersect }: VisibleOptions = {},
): boolean {
  const [visible, setVisible] = useState(false);
  const handleEntry = useEffectEvent((entry: IntersectionObserverEntry) => {
    setVisible(entry.isIntersecting && entry.intersectionRatio >= ratio);
    onIntersect?.(entry);
  });
  const steps = (thresholds ?? [ratio]).join();
  useEffect(() => {
    if (!ref.current) return;
    return watchVisible(ref.current, steps.split(',').map(Number), (entry) => handleEntry(entry), margin);
  }, [ref, steps, margin]);
  return visible;
}
