import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { notify } from '#/services/lib/index.ts';
import { Button } from '../controls/Button.tsx';
import { Spinner } from '../controls/Spinner.tsx';
import { contained, overlayRoot, useLayer } from '../overlays/layers.ts';
import { LazyBoundary } from './LazyBoundary.tsx';
import { LOAD_FAILURE } from './onDemand.tsx';

interface LazyOverlayProps {
  /** For an overlay that the user did not ask for: no spinner and no error toast. */
  silent?: boolean;
  /** For an overlay that stays mounted while closed: reopening it retries a failed chunk. */
  isOpen?: boolean;
  /** Must close the overlay. Called when its chunk fails to load or the user cancels the wait. */
  onCancel(): void;
  children: ReactNode;
}

/**
 * Wraps an `onDemand` overlay that is open for as long as it is mounted. One with an `open` prop goes into an `OverlaySlot`.
 * Shows a cancellable spinner while the chunk loads, and a toast if that fails.
 */
export function LazyOverlay({ silent, isOpen = true, onCancel, children }: LazyOverlayProps) {
  const onError = () => {
    onCancel();
    if (!silent) notify(LOAD_FAILURE, 'error');
  };
  return (
    <LazyBoundary
      fallback={!silent && isOpen && <Waiting onCancel={onCancel} />}
      errorFallback={() => null}
      onError={onError}
      resetKey={isOpen}
    >
      {children}
    </LazyBoundary>
  );
}

/** A fast download shows no spinner, and the page is not restyled twice, as it is when a modal makes it inert and when that ends. */
const SHOWN_AFTER_MS = 150;

/**
 * A native modal covers an overlay that is already open and takes over its focus and the Escape key, and unlike the kit's dialogs it adds
 * nothing to the first screen.
 */
function Waiting({ onCancel }: { onCancel(): void }) {
  const ref = useRef<HTMLDialogElement>(null);
  useLayer({ open: true, onClose: onCancel });
  useLayoutEffect(() => {
    const dialog = ref.current;
    const timer = setTimeout(() => dialog?.showModal(), SHOWN_AFTER_MS);
    return () => {
      clearTimeout(timer);
      // Returns the focus, which removing the element would not.
      dialog?.close();
    };
  }, []);
  return createPortal(
    <dialog
      {...contained}
      ref={ref}
      aria-label="Opening"
      onCancel={(event) => {
        // The owner decides: a guest cannot leave the registration page.
        event.preventDefault();
        onCancel();
      }}
      className="floating m-auto justify-items-center gap-6 rounded-media p-8 text-white outline-none transition-opacity delay-200 duration-200 open:grid backdrop:bg-transparent starting:opacity-0"
    >
      <Spinner size={28} label="Opening" />
      <Button onClick={() => onCancel()}>Cancel</Button>
    </dialog>,
    overlayRoot(),
  );
}
