import type { ReactNode } from 'react';
import type { Icon } from '../controls/icon.ts';
import { cx } from '../helpers/cx.ts';

const TONES = {
  neutral: 'bg-white/10 text-soft',
  accent: 'bg-amber/15 text-amber',
  success: 'bg-green/15 text-green',
  danger: 'bg-red/18 text-red-soft',
};

export interface ToastProps {
  icon: Icon;
  /** The colour of the icon. "danger" is also announced as an alert. */
  tone: keyof typeof TONES;
  /** Fades the toast out. */
  leaving?: boolean;
  /** A button at the end of the row. */
  action?: ReactNode;
  className?: string;
  children: ReactNode;
}

/** The look of every toast. Raise one with `notify`. */
export function Toast({ icon: IconComponent, tone, leaving, action, className, children }: ToastProps) {
  return (
    <div
      role={tone === 'danger' ? 'alert' : undefined}
      inert={leaving}
      className={cx(
        'floating flex max-w-full items-center gap-2.5 rounded-media py-2 pr-4 pl-2 text-sm font-semibold text-white',
        'transition duration-200 ease-out inert:-translate-y-5 inert:opacity-0 starting:-translate-y-5 starting:opacity-0',
        className,
      )}
    >
      <span className={cx('grid size-7 shrink-0 place-items-center rounded-full', TONES[tone])}>
        <IconComponent aria-hidden size={16} />
      </span>
      <span className="min-w-0">{children}</span>
      {action && <span className="pointer-events-auto -my-2 -mr-3.5 -ml-2.5 flex">{action}</span>}
    </div>
  );
}
