import { cx } from '../helpers/cx.ts';
import type { Choice } from './Chips.tsx';
import { GroupLabel } from './GroupLabel.tsx';

interface Segment<Value extends string> extends Choice<Value> {
  /** Accessible name and tooltip, for a label that is only an icon. */
  title?: string;
  disabled?: boolean;
}

interface SegmentsProps<Value extends string> {
  /** Accessible name of the group. */
  label: string;
  /** Shows the label above the group, like that of a `Field`. */
  showLabel?: boolean;
  options: readonly Segment<Value>[];
  value: Value;
  onChange(value: NoInfer<Value>): void;
  disabled?: boolean;
  /** Styled for use on top of an image or video. */
  onMedia?: boolean;
  className?: string;
}

/** A few exclusive choices of equal width on one track. */
export function Segments<Value extends string>(props: SegmentsProps<Value>) {
  const { label, showLabel, options, value, onChange, disabled, onMedia, className } = props;
  const group = (
    <fieldset
      aria-label={label}
      disabled={disabled}
      className={cx('flex min-w-0 flex-wrap rounded-[1.375rem] p-1', onMedia ? 'glass' : 'bg-white/6', className)}
    >
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          title={option.title}
          aria-label={option.title}
          aria-pressed={option.value === value}
          disabled={option.disabled}
          onClick={() => onChange(option.value)}
          className={cx(
            'touch-target h-9 flex-1 rounded-full px-2 text-sm font-bold whitespace-nowrap transition-colors disabled:opacity-45 large-text:px-1.5',
            option.value === value ? 'bg-white text-ground' : 'text-soft enabled:hover:text-white',
          )}
        >
          {option.label}
        </button>
      ))}
    </fieldset>
  );
  return showLabel ? <GroupLabel label={label}>{group}</GroupLabel> : group;
}
