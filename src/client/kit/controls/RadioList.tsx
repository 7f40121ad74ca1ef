import { Check } from 'lucide-react';
import { type ReactNode, useId } from 'react';
import { cx } from '../helpers/cx.ts';
import type { Choice } from './Chips.tsx';
import { GroupLabel } from './GroupLabel.tsx';
import type { Icon } from './icon.ts';

export interface RadioOption<Value extends string> extends Choice<Value> {
  /** A second line below the label. */
  hint?: ReactNode;
  icon?: Icon;
  disabled?: boolean;
}

interface RadioListProps<Value extends string> {
  /** Accessible name of the group. */
  label: string;
  /** Shows the label above the group, like that of a `Field`. */
  showLabel?: boolean;
  options: readonly RadioOption<Value>[];
  value: Value | undefined;
  onChange(value: NoInfer<Value>): void;
  /** The `name` of the radio inputs. Defaults to a unique one. */
  name?: string;
  className?: string;
}

/** Single-select rows, for options that are too long for `Chips`. */
export function RadioList<Value extends string>({ label, showLabel, options, value, onChange, name, className }: RadioListProps<Value>) {
  const uniqueName = useId();
  const group = (
    <div role="radiogroup" aria-label={label} className={cx('flex flex-col gap-1.5', className)}>
      {options.map((option) => {
        const checked = option.value === value;
        return (
          <label
            key={option.value}
            className={cx(
              'relative flex min-h-12 cursor-pointer items-center justify-between gap-3 rounded-card px-4 py-3 transition-colors',
              'has-focus-visible:outline-2 has-focus-visible:outline-amber has-disabled:cursor-default has-disabled:opacity-45',
              checked ? 'bg-amber/12' : 'bg-white/4 has-enabled:hover:bg-white/8',
            )}
          >
            <input
              type="radio"
              name={name ?? uniqueName}
              value={option.value}
              checked={checked}
              disabled={option.disabled}
              onChange={() => onChange(option.value)}
              className="sr-only"
            />
            {option.icon && <option.icon aria-hidden size={20} className={cx('shrink-0', checked ? 'text-amber' : 'text-muted')} />}
            <span className="min-w-0 flex-1">
              <span className="block font-semibold text-white">{option.label}</span>
              {option.hint && <span className="block text-sm text-muted">{option.hint}</span>}
            </span>
            <span
              aria-hidden
              className={cx(
                'grid size-5.5 shrink-0 place-items-center rounded-full',
                checked ? 'bg-amber text-ink' : 'ring-[1.5px] ring-white/35 ring-inset',
              )}
            >
              {checked && <Check size={14} strokeWidth={3.5} />}
            </span>
          </label>
        );
      })}
    </div>
  );
  return showLabel ? <GroupLabel label={label}>{group}</GroupLabel> : group;
}
