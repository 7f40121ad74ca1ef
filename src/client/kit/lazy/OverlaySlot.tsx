import { Fragment, type ReactNode, useEffect, useState } from 'react';
import { LazyOverlay } from './LazyOverlay.tsx';
import { useLast } from './useLast.ts';

interface OverlaySlotProps<Value> {
  /** True, or what the overlay shows. Falsy while it is closed. */
  open: Value | false | null;
  /** Must set `open` to a falsy value. */
  onClose(): void;
  /** Keeps the overlay and its state after it has closed. Otherwise each opening mounts a new one. */
  keep?: boolean;
  /** For an overlay that the user did not ask for: no spinner and no error toast. */
  silent?: boolean;
  /** `value` is the last truthy `open`, so that the overlay can animate out with its content. */
  children(isOpen: boolean, value: Value): ReactNode;
}

/** Mounts an `onDemand` overlay that has an `open` prop when it opens, and unmounts it after it has animated out. */
export function OverlaySlot<Value>({ open, onClose, keep = false, silent, children }: OverlaySlotProps<Value>) {
  const isOpen = Boolean(open);
  const value = useLast(open, { keep });
  const [last, setLast] = useState({ isOpen, openings: 0 });
  if (last.isOpen !== isOpen) setLast({ isOpen, openings: last.openings + Number(isOpen) });
  if (!value) return null;
  return (
    <LazyOverlay silent={silent} isOpen={isOpen} onCancel={onClose}>
      <AfterMount>{(isMounted) => <Fragment key={keep ? 0 : last.openings}>{children(isMounted && isOpen, value)}</Fragment>}</AfterMount>
    </LazyOverlay>
  );
}

/** `isMounted` is false for the first render: an overlay that mounts already open would not animate in. */
function AfterMount({ children }: { children(isMounted: boolean): ReactNode }) {
  const [isMounted, setMounted] = useState(false);
  useEffect(() => setMounted(true), []);
  return children(isMounted);
}
