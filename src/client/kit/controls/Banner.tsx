import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';
import { IconButton } from './IconButton.tsx';
import type { Icon } from './icon.ts';

const POSITIONS = {
  inline: '',
  top: 'fixed inset-x-4 top-[calc(env(safe-area-inset-top)+12px)] z-40 mx-auto max-w-[448px]',
  /** Above the bottom bar. */
  bottom: 'fixed inset-x-4 bottom-[calc(env(safe-area-inset-bottom)+76px)] z-40 mx-auto max-w-[448px]',
};

const VARIANTS = { accent: 'bg-amber/15 text-amber', success: 'bg-green/15 text-green', danger: 'bg-red/18 text-red-soft' };

interface BannerProps {
  title?: ReactNode;
  children?: ReactNode;
  icon?: Icon;
  /** The colour of the icon. */
  variant?: keyof typeof VARIANTS;
  position?: keyof typeof POSITIONS;
  /** A button at the end of the row. */
  action?: ReactNode;
  onClose?(): void;
  className?: string;
}

/** A status card for something ongoing: an upload, a lost connection, an update. */
export function Banner({
  title,
  children,
  icon: IconComponent,
  variant = 'accent',
  position = 'inline',
  action,
  onClose,
  className,
}: BannerProps) {
  return (
    <div
      role="status"
      className={cx(
        'flex items-center gap-3 rounded-media bg-card py-2.5 pr-2 pl-3 text-sm ring-1 ring-hairline',
        POSITIONS[position],
        position !== 'inline' &&
          'shadow-[0_12px_40px_rgb(0_0_0/0.5)] transition duration-300 ease-spring starting:translate-y-3 starting:opacity-0',
        className,
      )}
    >
      {IconComponent && (
        <span className={cx('grid size-9 shrink-0 place-items-center rounded-full', VARIANTS[variant])}>
          <IconComponent aria-hidden size={19} />
        </span>
      )}
      <div className="min-w-0 flex-1 py-1">
        {title && <p className="font-bold text-white">{title}</p>}
        {children && <div className="text-soft">{children}</div>}
      </div>
      {action}
      {onClose && <IconButton label="Close" icon={X} iconSize={18} variant="faint" onClick={onClose} />}
    </div>
  );
}
