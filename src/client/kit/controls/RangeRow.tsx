import { type CSSProperties, type ReactNode, useId } from 'react';
import { cx } from '../helpers/cx.ts';

interface RangeRowProps {
  label: string;
  value: number;
  onChange(value: number): void;
  min?: number;
  max?: number;
  step?: number;
  /** The formatted value, such as "₦5,000". */
  valueText?: string;
  /** Shown in place of the value, for example a button that edits it. */
  end?: ReactNode;
  hint?: ReactNode;
  disabled?: boolean;
  className?: string;
}

/** A labelled slider. */
export function RangeRow(props: RangeRowProps) {
  const { label, value, onChange, min = 0, max = 100, step = 1, valueText = String(value), end, hint, disabled, className } = props;
  const id = useId();
  const filled = `${((value - min) / (max - min || 1)) * 100}%`;
  return (
    <div className={className}>
      <div className="flex items-baseline justify-between gap-4">
        <label htmlFor={id} className="font-semibold text-white">
          {label}
        </label>
        {end ?? (
          <output htmlFor={id} className="font-bold text-amber tabular-nums">
            {valueText}
          </output>
        )}
      </div>
      <input
        id={id}
        type="range"
        min={min}
        max={max}
        step={step}
        value={value}
        disabled={disabled}
        aria-valuetext={valueText}
        onChange={(event) => onChange(event.target.valueAsNumber)}
        style={{ '--filled': filled } as CSSProperties}
        className={cx('range block', disabled && 'opacity-45')}
      />
      {hint && <p className="text-sm text-muted">{hint}</p>}
    </div>
  );
}
