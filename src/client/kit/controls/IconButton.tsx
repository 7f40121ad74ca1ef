import type { ComponentProps } from 'react';
import { cx } from '../helpers/cx.ts';
import { CountBadge } from '../people/CountBadge.tsx';
import type { Icon } from './icon.ts';

const VARIANTS = {
  plain: 'text-white hover:bg-white/8',
  faint: 'text-muted hover:bg-white/8 hover:text-white',
  soft: 'bg-card text-white hover:bg-raised',
  /** For use on images and videos. */
  glass: 'glass text-white',
  accent: 'accent',
};

interface IconButtonProps extends Omit<ComponentProps<'button'>, 'children' | 'aria-label'> {
  /** Accessible name and tooltip. */
  label: string;
  icon: Icon;
  variant?: keyof typeof VARIANTS;
  iconSize?: number;
  /** Shown as a badge in the corner. */
  count?: number;
  /** The state of a toggle button. */
  pressed?: boolean;
}

export function IconButton(props: IconButtonProps) {
  const { label, icon: IconComponent, variant = 'plain', iconSize = 22, count = 0, pressed, type = 'button', className, ...rest } = props;
  return (
    <button
      title={label}
      {...rest}
      type={type}
      aria-label={count > 0 ? `${label}, ${count}` : label}
      aria-pressed={pressed}
      className={cx(
        // Icons do not grow with the text, and neither do their buttons, which would take its room.
        'inline-grid size-11 [--spacing:4px] shrink-0 place-items-center rounded-full transition duration-150 active:scale-90 disabled:opacity-40',
        VARIANTS[variant],
        className,
      )}
    >
      <span className="relative">
        <IconComponent aria-hidden size={iconSize} />
        <CountBadge count={count} className="absolute -top-2.5 left-full -translate-x-1/2 ring-2 ring-ground" />
      </span>
    </button>
  );
}
