import type { ReactNode } from 'react';
import { centreInRow } from '../helpers/centreInRow.ts';
import { cx } from '../helpers/cx.ts';
import { GroupLabel } from './GroupLabel.tsx';
import { isSelected, type Selection, select } from './selection.ts';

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

/** Single-select pills, or multi-select with `multiple`. */
export function Chips<Value extends string>(props: CommonProps<Value> & Selection<Value>) {
  const { label, showLabel, options, variant = 'white', wrap = false, className } = props;
  const group = (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be a scrolling row
    <div role="group" aria-label={label} className={cx(wrap ? 'flex flex-wrap' : 'scroll-row', 'gap-2', className)}>
      {options.map(({ value, label: text }) => (
        <button
          key={value}
          ref={isSelected(props, value) ? centreInRow : undefined}
          type="button"
          aria-pressed={isSelected(props, value)}
          onClick={() => select(props, value)}
          className={cx(
            'flex h-11 shrink-0 items-center gap-1.5 rounded-full px-4.5 text-sm font-bold transition duration-150 active:scale-95',
            !isSelected(props, value) && 'bg-card text-soft hover:bg-raised',
            isSelected(props, value) && (variant === 'accent' ? 'bg-amber text-ink' : 'bg-white text-ground'),
          )}
        >
          {text}
        </button>
      ))}
    </div>
  );
  return showLabel ? <GroupLabel label={label}>{group}</GroupLabel> : group;
}
