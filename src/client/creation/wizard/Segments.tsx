/*
 * Renders a controlled row of toggle buttons: the parent holds the value, and a click only reports
 * the option's value back through onChange.
 */
import { type Choice, cx } from '#/client/kit/index.ts';

interface SegmentsProps<Value extends string> {
  label: string;
  /**
   * Values serve as React keys, so they must be unique. If none equals `value`, no button appears
   * pressed.
   */
  options: readonly (Choice<Value> & { disabled?: boolean })[];
  value: Value;
  /**
   * Also called when the option that is already selected is clicked.
   */
  onChange(value: Value): void;
  className?: string;
}

/** A few exclusive choices of equal width on one track. */
export function Segments<Value extends string>({ label, options, value, onChange, className }: SegmentsProps<Value>) {
  return (
    <fieldset aria-label={label} className={cx('flex min-w-0 rounded-full bg-white/6 p-1', className)}>
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          aria-pressed={option.value === value}
          disabled={option.disabled}
          onClick={() => onChange(option.value)}
          className={cx(
            'touch-target h-9 flex-1 rounded-full px-2 text-sm font-bold whitespace-nowrap transition-colors disabled:opacity-45',
            option.value === value ? 'bg-white text-ground' : 'text-soft enabled:hover:text-white',
          )}
        >
          {option.label}
        </button>
      ))}
    </fieldset>
  );
}
