import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';
import { GroupLabel } from './GroupLabel.tsx';

export interface Choice<Value extends string> {
  value: Value;
  label: ReactNode;
}

interface CommonProps<Value extends string> {
  /** Accessible name of the group. */
  label: string;
  /** Shows the label above the group, like that of a `Field`. */
  showLabel?: boolean;
  options: readonly Choice<Value>[];
  /** Colour of a selected chip: "white" for filters, "accent" for form input such as an amount. */
  variant?: 'white' | 'accent';
  /** Wraps onto several lines instead of scrolling sideways. */
  wrap?: boolean;
  className?: string;
}

type ChipsProps<Value extends string> = CommonProps<Value> &
  (
    | { multiple?: false; value: Value | undefined; onChange(value: Value): void }
    | { multiple: true; value: readonly Value[]; onChange(value: Value[]): void }
  );

/** Single-select pills, or multi-select with `multiple`. */
export function Chips<Value extends string>(props: ChipsProps<Value>) {
  const { label, showLabel, options, variant = 'white', wrap = false, className } = props;
  const isSelected = (value: Value) => (props.multiple ? props.value.includes(value) : props.value === value);
  const select = (value: Value) => {
    if (!props.multiple) props.onChange(value);
    else props.onChange(isSelected(value) ? props.value.filter((other) => other !== value) : [...props.value, value]);
  };
  const group = (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be a scrolling row
    <div role="group" aria-label={label} className={cx(wrap ? 'flex flex-wrap' : 'scroll-row', 'gap-2', className)}>
      {options.map(({ value, label: text }) => (
        <button
          key={value}
          type="button"
          aria-pressed={isSelected(value)}
          onClick={() => select(value)}
          className={cx(
            'flex h-11 shrink-0 items-center gap-1.5 rounded-full px-4.5 text-sm font-bold transition duration-150 active:scale-95',
            !isSelected(value) && 'bg-card text-soft hover:bg-raised',
            isSelected(value) && (variant === 'accent' ? 'bg-amber text-ink' : 'bg-white text-ground'),
          )}
        >
          {text}
        </button>
      ))}
    </div>
  );
  return showLabel ? <GroupLabel label={label}>{group}</GroupLabel> : group;
}
