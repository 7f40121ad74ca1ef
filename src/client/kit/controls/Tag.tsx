import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';
import type { Icon } from './icon.ts';

const VARIANTS = {
  accent: 'bg-amber/15 text-amber',
  success: 'bg-green/15 text-green',
  danger: 'bg-red/16 text-red-soft',
  /** For use on images, and for the one tag that should stand out. */
  solid: 'accent',
};

interface TagProps {
  variant?: keyof typeof VARIANTS;
  icon?: Icon;
  children: ReactNode;
}

/** A short label, such as "Verified" or a category. */
export const Tag = ({ variant = 'accent', icon: IconComponent, children }: TagProps) => (
  <span
    className={cx(
      'inline-flex w-fit shrink-0 items-center gap-1 rounded-full px-2.5 py-0.5 text-xs font-bold whitespace-nowrap tabular-nums',
      VARIANTS[variant],
    )}
  >
    {IconComponent && <IconComponent aria-hidden size={13} />}
    {children}
  </span>
);
