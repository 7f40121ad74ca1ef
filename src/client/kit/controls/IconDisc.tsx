import { cx } from '../helpers/cx.ts';
import type { Icon } from './icon.ts';

const VARIANTS = {
  soft: 'bg-amber/15 text-amber',
  accent: 'accent',
  success: 'bg-green/15 text-green',
  danger: 'bg-red/16 text-red-soft',
};

interface IconDiscProps {
  icon: Icon;
  variant?: keyof typeof VARIANTS;
  className?: string;
}

/** A decorative icon at the head of a dialog, card or row. */
export const IconDisc = ({ icon: IconComponent, variant = 'soft', className }: IconDiscProps) => (
  <span className={cx('grid size-11 shrink-0 place-items-center rounded-full', VARIANTS[variant], className)}>
    <IconComponent aria-hidden size={22} />
  </span>
);
