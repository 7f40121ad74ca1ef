import { useRef } from 'react';
import { Skeleton, Spinner, useVisible } from '#/client/kit/index.ts';

/**
 * Placeholder for a loading picture or video. It animates only while visible, because the animation keeps the main thread busy
 * even off screen.
 */
export function LoadingMedia({ onVisibilityChange }: { onVisibilityChange?(isVisible: boolean): void }) {
  const ref = useRef<HTMLSpanElement>(null);
  const isVisible = useVisible(ref, { onIntersect: ({ isIntersecting }) => onVisibilityChange?.(isIntersecting) });
  return (
    <span ref={ref} className="absolute inset-0 grid place-items-center">
      {isVisible && (
        <>
          <Skeleton className="absolute inset-0" />
          <Spinner className="text-muted" />
        </>
      )}
    </span>
  );
}
