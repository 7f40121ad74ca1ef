import { Fragment, type ReactNode, useState } from 'react';
import { LazyOverlay, useLast } from '#/client/kit/index.ts';

interface OverlaySlotProps {
  isOpen: boolean;
  onClose(): void;
  /** Keeps the overlay and its state after it has closed. Otherwise every opening starts afresh. */
  keep?: boolean;
  children(isOpen: boolean): ReactNode;
}

/** Mounts an `onDemand` overlay when it opens, and keeps it mounted until it has animated out. */
export function OverlaySlot({ isOpen, onClose, keep = false, children }: OverlaySlotProps) {
  const isMounted = useLast(isOpen, { keep });
  const [last, setLast] = useState({ isOpen, openings: 0 });
  if (last.isOpen !== isOpen) setLast({ isOpen, openings: last.openings + Number(isOpen) });
  if (!isMounted) return null;
  return (
    <LazyOverlay isOpen={isOpen} onCancel={onClose}>
      {(isLoaded) => <Fragment key={keep ? 0 : last.openings}>{children(isLoaded && isOpen)}</Fragment>}
    </LazyOverlay>
  );
}
