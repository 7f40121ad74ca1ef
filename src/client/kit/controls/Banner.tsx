import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';
import { BottomStack } from '../overlays/BottomStack.tsx';
import { IconButton } from './IconButton.tsx';
import type { Icon } from './icon.ts';

const FLOATING = 'floating transition duration-300 ease-spring starting:opacity-0';
const FROM_BELOW = `${FLOATING} starting:translate-y-3`;

const POSITIONS = {
  inline: 'bg-card ring-1 ring-hairline',
  /** Among the toasts: pass it to `ToastHost`. */
  top: `${FLOATING} starting:-translate-y-5`,
  /** Above the bottom bar, stacked with the other banners there. */
  bottom: FROM_BELOW,
  /** Like "bottom", but a full-screen overlay shows it too. */
  front: FROM_BELOW,
};

const VARIANTS = { accent: 'bg-amber/15 text-amber', success: 'bg-green/15 text-green', danger: 'bg-red/18 text-red-soft' };

interface BannerProps {
  id?: string;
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
  id,
  title,
  children,
  icon: IconComponent,
  variant = 'accent',
  position = 'inline',
  action,
  onClose,
  className,
}: BannerProps) {
  const banner = (
    <div
      id={id}
      role="status"
      className={cx('flex items-center gap-3 rounded-media py-2.5 pr-2 pl-3 text-sm', POSITIONS[position], className)}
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
  const isAtBottom = position === 'bottom' || position === 'front';
  return isAtBottom ? <BottomStack alwaysVisible={position === 'front'}>{banner}</BottomStack> : banner;
}
