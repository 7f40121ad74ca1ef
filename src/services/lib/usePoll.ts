import { useEffect, useEffectEvent } from 'react';

interface PollOptions {
  /** Pauses while the page is hidden and runs as soon as it is visible again. */
  whenVisible?: boolean;
}

/** Calls `run` on mount and then every `ms`, skipping a turn while the previous call is pending. `run` must handle its own errors. */
export function usePoll(run: () => unknown, ms: number, { whenVisible = false }: PollOptions = {}): void {
  const runNow = useEffectEvent(run);
  useEffect(() => {
    let inFlight = false;
    const tick = async () => {
      if (inFlight || (whenVisible && document.hidden)) return;
      inFlight = true;
      try {
        await runNow();
      } finally {
        inFlight = false;
      }
    };
    tick();
    const timer = setInterval(tick, ms);
    if (whenVisible) document.addEventListener('visibilitychange', tick);
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', tick);
    };
  }, [ms, whenVisible]);
}
