import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Button, cx, Spinner, watchVisible } from '#/client/kit/index.ts';

interface LoadMoreProps {
  /** Loads the next page. */
  load(): Promise<void>;
  /** Names what is being loaded, such as "earlier messages". */
  what: string;
  /** Where in the list it is rendered. */
  at: 'top' | 'bottom';
  /** Waits until a button with this label is pressed, and then goes on by itself. */
  startLabel?: string;
}

/** Loads more whenever the end of a list is near. Its parent must be `relative` and hold the list. Render it while there are more pages. */
export function LoadMore({ load, what, at, startLabel }: LoadMoreProps) {
  const end = useRef<HTMLDivElement>(null);
  const [status, setStatus] = useState<'idle' | 'waiting' | 'loading' | 'failed'>(startLabel ? 'idle' : 'waiting');
  const start = useEffectEvent(() => {
    setStatus('loading');
    load().then(
      () => setStatus('waiting'),
      () => setStatus('failed'),
    );
  });
  useEffect(() => {
    // A new observer reports at once whether the last page has moved the end out of view.
    if (status === 'waiting' && end.current) return watchVisible(end.current, [0], ({ isIntersecting }) => isIntersecting && start());
  }, [status]);

  const buttonLabel = status === 'failed' ? 'Try again' : status === 'idle' && startLabel;
  return (
    // While these two are visible, browsers must keep the items in place, not them.
    <div className="[overflow-anchor:none]">
      <div ref={end} className={cx('pointer-events-none absolute inset-x-0 h-[min(62.5rem,100%)]', at === 'top' ? 'top-0' : 'bottom-0')} />
      <div className="grid min-h-18 place-content-center justify-items-center gap-3 py-4 text-sm text-soft">
        {status === 'failed' && `Could not load ${what}.`}
        {buttonLabel ? (
          <Button size="small" onClick={() => setStatus('waiting')}>
            {buttonLabel}
          </Button>
        ) : (
          status === 'loading' && <Spinner size={22} label={`Loading ${what}`} />
        )}
      </div>
    </div>
  );
}
