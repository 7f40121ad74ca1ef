/*
 * Renders the kit's button by combining the classes of a variant and a size, and passes other
 * button props through to the element. While loading, it shows a spinner in place of the icon and
 * holds back clicks, yet stays focusable.
 */
import type { ComponentProps, MouseEvent } from 'react';
import { cx } from '../helpers/cx.ts';
import type { Icon } from './icon.ts';
import { Spinner } from './Spinner.tsx';

const VARIANTS = {
  /** The primary action. */
  accent: 'accent hover:brightness-108',
  soft: 'bg-card text-white ring-1 ring-hairline ring-inset hover:bg-raised',
  white: 'bg-white text-ground hover:bg-soft',
  /** For use on images. */
  outline: 'text-white ring-[1.5px] ring-white/85 ring-inset hover:bg-white/12',
  quiet: 'text-amber hover:bg-white/7',
  danger: 'bg-red/16 text-red-soft hover:bg-red/26',
};

/**
 * The height is repeated as a minimum because the button's `large-text` classes set the height to
 * auto: the button can then grow with its text but not shrink below its usual size.
 */
const SIZES = {
  small: 'touch-target h-9 min-h-9 px-4 text-sm',
  medium: 'h-11 min-h-11 px-5 text-base',
  large: 'h-14 min-h-14 px-7 text-lg',
};

const GLOW = 'shadow-[0_8px_28px_rgb(255_106_0/0.32)]';

interface ButtonProps extends ComponentProps<'button'> {
  variant?: keyof typeof VARIANTS;
  size?: keyof typeof SIZES;
  icon?: Icon;
  /** Shows a spinner and ignores clicks. */
  loading?: boolean;
  fullWidth?: boolean;
}

export function Button(props: ButtonProps) {
  // The default type is "button", since HTML's own default would submit a surrounding form. A
  // submit button must ask for it.
  const {
    variant = 'soft',
    size = 'medium',
    icon: IconComponent,
    loading = false,
    fullWidth,
    type = 'button',
    className,
    onClick,
    children,
    ...rest
  } = props;
  const handleClick = (event: MouseEvent<HTMLButtonElement>) => {
    // Disabling the button would drop focus, so it only ignores clicks, including those that would submit its form.
    if (loading) event.preventDefault();
    else onClick?.(event);
  };
  // The remaining props come first, so they can't replace the click handler or the loading
  // attributes below. A caller's `disabled` still reaches the element this way.
  return (
    <button
      {...rest}
      type={type}
      onClick={handleClick}
      aria-busy={loading || undefined}
      aria-disabled={loading || undefined}
      className={cx(
        'inline-flex shrink-0 items-center justify-center gap-2 rounded-full font-bold whitespace-nowrap transition duration-150',
        'large-text:h-auto large-text:shrink large-text:px-4 large-text:py-1.5 large-text:text-balance large-text:whitespace-normal',
        'active:scale-[0.97] disabled:opacity-45 disabled:shadow-none disabled:active:scale-100',
        VARIANTS[variant],
        SIZES[size],
        variant === 'accent' && size === 'large' && GLOW,
        fullWidth && 'w-full',
        className,
      )}
    >
      {loading ? (
        <Spinner size={18} />
      ) : (
        IconComponent && <IconComponent aria-hidden size={size === 'small' ? 16 : 18} className="shrink-0" />
      )}
      {children}
    </button>
  );
}
