import { ChevronDown } from 'lucide-react';
import { useId } from 'react';
import { cx } from '../helpers/cx.ts';

interface SelectProps<Value extends string> {
  label: string;
  /** Keeps the label for screen readers only. */
  labelHidden?: boolean;
  options: readonly { value: Value; label: string }[];
  value: Value;
  onChange(value: Value): void;
}

/** The platform's own drop-down list, styled like a `Field`. */
export function Select<Value extends string>({ label, labelHidden, options, value, onChange }: SelectProps<Value>) {
  const id = useId();
  return (
    <div className="relative min-w-0">
      <label htmlFor={id} className={cx('mb-2 block text-sm font-semibold text-soft', labelHidden && 'sr-only')}>
        {label}
      </label>
      <select
        id={id}
        value={value}
        onChange={(event) => onChange(event.target.value as Value)}
        className="block h-13 w-full cursor-pointer appearance-none truncate rounded-card bg-panel pr-11 pl-4 text-[1rem] text-white ring-1 ring-white/10 outline-none ring-inset focus:ring-2 focus:ring-amber"
      >
        {options.map((option) => (
          <option key={option.value} value={option.value}>
            {option.label}
          </option>
        ))}
      </select>
      <ChevronDown aria-hidden size={20} className="pointer-events-none absolute right-4 bottom-4 text-muted" />
    </div>
  );
}
