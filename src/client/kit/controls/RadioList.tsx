import { type ReactNode, useId } from 'react';
import { cx } from '../helpers/cx.ts';
import type { Choice } from './Chips.tsx';
import { GroupLabel } from './GroupLabel.tsx';
import type { Icon } from './icon.ts';
import { isSelected, type Selection, select } from './selection.ts';
import { Tick } from './Tick.tsx';

export interface RadioOption<Value extends string> extends Choice<Value> {
  /** A second line below the label. */
  hint?: ReactNode;
  icon?: Icon;
  disabled?: boolean;
}

interface CommonProps<Value extends string> {
  /** Accessible name of the group. */
  label: string;
  /** Shows the label above the group, like that of a `Field`. */
  showLabel?: boolean;
  options: readonly RadioOption<Value>[];
  /** The `name` of the inputs. Defaults to a unique one. */
  name?: string;
  className?: string;
}

/** Single-select rows, or checkboxes with `multiple`, for options that are too long for `Chips`. */
export function RadioList<Value extends string>(props: CommonProps<Value> & Selection<Value>) {
  const { label, showLabel, options, multiple, name, className } = props;
  const uniqueName = useId();
  const group = (
    <fieldset role={multiple ? undefined : 'radiogroup'} aria-label={label} className={cx('flex min-w-0 flex-col gap-1.5', className)}>
      {options.map((option) => {
        const checked = isSelected(props, option.value);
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
              type={multiple ? 'checkbox' : 'radio'}
              name={name ?? uniqueName}
              value={option.value}
              checked={checked}
              disabled={option.disabled}
              onChange={() => select(props, option.value)}
              className="sr-only"
            />
            {option.icon && <option.icon aria-hidden size={20} className={cx('shrink-0', checked ? 'text-amber' : 'text-muted')} />}
            <span className="min-w-0 flex-1">
              <span className="block font-semibold text-white">{option.label}</span>
              {option.hint && <span className="block text-sm text-muted">{option.hint}</span>}
            </span>
            <Tick checked={checked} square={multiple} />
          </label>
        );
      })}
    </fieldset>
  );
  return showLabel ? <GroupLabel label={label}>{group}</GroupLabel> : group;
}
