import { useEffect, useEffectEvent } from 'react';

interface PollOptions {
  /** Rests while the page is hidden and runs as soon as it shows again. */
  whenVisible?: boolean;
}

/** Runs at once and then every `ms`, never while the run before is still busy. The run handles its own failures. */
export function usePoll(run: () => unknown, ms: number, { whenVisible = false }: PollOptions = {}): void {
  const runNow = useEffectEvent(run);
  useEffect(() => {
    let busy = false;
    const tick = async () => {
      if (busy || (whenVisible && document.hidden)) return;
      busy = true;
      try {
        await runNow();
      } finally {
        busy = false;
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
