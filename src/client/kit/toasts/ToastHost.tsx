import { Check, CircleAlert, Info } from 'lucide-react';
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { type ToastKind, toasts } from '#/services/lib/notify.ts';
import { useStore } from '#/services/lib/store.ts';
import { cx } from '../helpers/cx.ts';
import { Toast, type ToastProps } from './Toast.tsx';

const LOOKS: Record<ToastKind, Pick<ToastProps, 'icon' | 'tone'>> = {
  success: { icon: Check, tone: 'success' },
  gold: { icon: Info, tone: 'accent' },
  info: { icon: Info, tone: 'neutral' },
  error: { icon: CircleAlert, tone: 'danger' },
};

interface ToastHostProps {
  /** Shown above the toasts. */
  banners?: ReactNode;
  /** Toasts that do not come from `notify`. */
  children?: ReactNode;
}

const COLUMN = 'pointer-events-none fixed inset-x-0 z-100 mx-auto flex max-w-column flex-col gap-2 px-4';

/**
 * Renders the toasts of `notify` on top of every overlay. Stays clear of the top bar and ignores pointer events.
 * One that says which screen is opening shows at the bottom, because the user starts to read that screen at the top.
 */
export function ToastHost({ banners, children }: ToastHostProps) {
  const list = useStore(toasts, (state) => state.list);
  const render = (isOpening: boolean) =>
    list
      .filter((toast) => toast.isOpening === isOpening)
      .map(({ id, text, kind, leaving }) => (
        <Toast key={id} {...LOOKS[kind]} leaving={leaving}>
          {text}
        </Toast>
      ));
  return createPortal(
    <>
      <div className={cx(COLUMN, 'top-0 pt-[calc(env(safe-area-inset-top)+4.5rem+var(--top-stack,0px))]')}>
        {banners}
        <div aria-live="polite" className="flex flex-col items-center gap-2">
          {children}
          {render(false)}
        </div>
      </div>
      <div
        aria-live="polite"
        className={cx(COLUMN, 'bottom-[calc(env(safe-area-inset-bottom)+5.125rem+var(--bottom-stack,0px))] items-center')}
      >
        {render(true)}
      </div>
    </>,
    document.body,
  );
}
