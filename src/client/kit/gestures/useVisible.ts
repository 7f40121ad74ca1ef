import { type RefObject, useEffect, useEffectEvent, useState } from 'react';

type Report = (entry: IntersectionObserverEntry) => void;

interface Watch {
  observer: IntersectionObserver;
  reports: Map<Element, Set<Report>>;
}

/** One observer for each set of thresholds, however many cards are on the page. */
const watches = new Map<string, Watch>();

/** Reports each crossing of the thresholds without drawing anything anew. Gives the function that ends it. */
export function watchVisible(element: Element, thresholds: number[], report: Report, margin = '0px'): () => void {
  const key = `${thresholds} ${margin}`;
  let watch = watches.get(key);
  if (!watch) {
    const reports: Watch['reports'] = new Map();
    const observer = new IntersectionObserver(
      (entries) => {
        for (const entry of entries) for (const tell of reports.get(entry.target) ?? []) tell(entry);
      },
      { threshold: thresholds, rootMargin: margin },
    );
    watch = { observer, reports };
    watches.set(key, watch);
  }
  const { observer, reports } = watch;
  const mine = reports.get(element) ?? new Set();
  mine.add(report);
  reports.set(element, mine);
  // An element that is watched already gives no first report to a second listener.
  observer.unobserve(element);
  observer.observe(element);
  return () => {
    mine.delete(report);
    if (mine.size > 0) return;
    reports.delete(element);
    observer.unobserve(element);
    if (reports.size === 0) {
      observer.disconnect();
      watches.delete(key);
    }
  };
}

interface VisibleOptions {
  /** The share of the element that must be on screen, from 0 (any part) to 1. */
  share?: number;
  /** Reports come when one of these shares is crossed; `share` alone when left out. */
  thresholds?: number[];
  /** Widens the screen: "600px 0px" sees an element before it comes. */
  margin?: string;
  onReport?: Report;
}

/** Whether an element is on screen. */
export function useVisible(
  ref: RefObject<Element | null>,
  { share = 0, thresholds, margin = '0px', onReport }: VisibleOptions = {},
): boolean {
  const [visible, setVisible] = useState(false);
  const tell = useEffectEvent((entry: IntersectionObserverEntry) => {
    setVisible(entry.isIntersecting && entry.intersectionRatio >= share);
    onReport?.(entry);
  });
  const steps = (thresholds ?? [share]).join();
  useEffect(() => {
    if (!ref.current) return;
    return watchVisible(ref.current, steps.split(',').map(Number), (entry) => tell(entry), margin);
  }, [ref, steps, margin]);
  return visible;
}
