import { useRef } from 'react';
import { Skeleton, Spinner, useVisible } from '#/client/kit/index.ts';

/**
 * Fills the box of a picture or clip that is still on its way. It only moves on screen: elsewhere its animation would keep
 * the whole page busy.
 */
export function LoadingMedia({ onSeen }: { onSeen?(isSeen: boolean): void }) {
  const place = useRef<HTMLSpanElement>(null);
  const isSeen = useVisible(place, { onReport: ({ isIntersecting }) => onSeen?.(isIntersecting) });
  return (
    <span ref={place} className="absolute inset-0 grid place-items-center">
      {isSeen && (
        <>
          <Skeleton className="absolute inset-0" />
          <Spinner className="text-muted" />
        </>
      )}
    </span>
  );
}
