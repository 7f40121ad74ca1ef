import { CircleAlert, CircleCheck, Info, Sparkles } from 'lucide-react';
import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { type ToastKind, toasts } from '#/services/lib/notify.ts';
import { useStore } from '#/services/lib/store.ts';
import type { Icon } from '../controls/icon.ts';
import { cx } from '../helpers/cx.ts';

const ICONS = {
  success: [CircleCheck, 'text-green'],
  gold: [Sparkles, 'text-amber'],
  info: [Info, 'text-soft'],
  error: [CircleAlert, 'text-red-soft'],
} satisfies Record<ToastKind, [Icon, string]>;

/** Renders the toasts of `notify` on top of every overlay, beneath `children`. Stays clear of the top bar and ignores pointer events. */
export function ToastHost({ children }: { children?: ReactNode }) {
  const list = useStore(toasts, (state) => state.list);
  return createPortal(
    <div className="pointer-events-none fixed inset-x-0 top-0 z-100 flex flex-col gap-2 px-4 pt-[calc(env(safe-area-inset-top)+72px)]">
      {children}
      <div aria-live="polite" className="flex flex-col items-center gap-2">
        {list.map(({ id, text, kind, leaving }) => {
          const [KindIcon, colour] = ICONS[kind];
          return (
            <div
              key={id}
              role={kind === 'error' ? 'alert' : undefined}
              className={cx(
                'flex max-w-[min(100%,400px)] items-start gap-2.5 rounded-media bg-raised/90 py-3 pr-5 pl-4 text-sm font-semibold text-white',
                'shadow-[0_12px_40px_rgb(0_0_0/0.55)] ring-1 ring-hairline backdrop-blur-xl transition-[opacity,translate,scale] duration-300 ease-spring',
                'starting:-translate-y-6 starting:scale-95 starting:opacity-0',
                leaving && 'scale-95 opacity-0 duration-200 ease-out',
              )}
            >
              <KindIcon aria-hidden size={18} className={cx('shrink-0', colour)} />
              <span className="min-w-0">{text}</span>
            </div>
          );
        })}
      </div>
    </div>,
    document.body,
  );
}
