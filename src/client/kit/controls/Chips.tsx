import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';

export interface Choice<Value extends string> {
  value: Value;
  label: ReactNode;
}

interface CommonProps<Value extends string> {
  /** Names the group for a screen reader. */
  label: string;
  options: readonly Choice<Value>[];
  /** White for filters, amber where the choice is the matter itself. */
  tone?: 'white' | 'amber';
  /** Lets the chips take several lines in place of one that scrolls. */
  wrap?: boolean;
  className?: string;
}

type ChipsProps<Value extends string> = CommonProps<Value> &
  (
    | { multiple?: false; value: Value | undefined; onChange(value: Value): void }
    | { multiple: true; value: readonly Value[]; onChange(value: Value[]): void }
  );

/** Pills to choose one of, or with `multiple` any of. */
export function Chips<Value extends string>(props: ChipsProps<Value>) {
  const { label, options, tone = 'white', wrap = false, className } = props;
  const isChosen = (value: Value) => (props.multiple ? props.value.includes(value) : props.value === value);
  const choose = (value: Value) => {
    if (!props.multiple) props.onChange(value);
    else props.onChange(isChosen(value) ? props.value.filter((other) => other !== value) : [...props.value, value]);
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be a scrolling row
    <div role="group" aria-label={label} className={cx(wrap ? 'flex flex-wrap' : 'scroll-row', 'gap-2', className)}>
      {options.map(({ value, label: text }) => (
        <button
          key={value}
          type="button"
          aria-pressed={isChosen(value)}
          onClick={() => choose(value)}
          className={cx(
            'flex h-11 shrink-0 items-center gap-1.5 rounded-full px-4.5 text-sm font-bold transition duration-150 active:scale-95',
            !isChosen(value) && 'bg-card text-soft hover:bg-raised',
            isChosen(value) && (tone === 'amber' ? 'bg-amber text-ink' : 'bg-white text-ground'),
          )}
        >
          {text}
        </button>
      ))}
    </div>
  );
}
