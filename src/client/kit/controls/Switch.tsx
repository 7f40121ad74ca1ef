import { type ReactNode, useId } from 'react';
import { cx } from '../helpers/cx.ts';
import type { Icon } from './icon.ts';

interface SwitchProps {
  icon?: Icon;
  label: string;
  /** Defaults to the label. */
  accessibleName?: string;
  hint?: ReactNode;
  checked: boolean;
  onChange(checked: boolean): void;
  disabled?: boolean;
  className?: string;
}

/** A labelled on/off switch; the whole row is clickable. */
export function Switch({
  icon: RowIcon,
  label,
  accessibleName = label,
  hint,
  checked,
  onChange,
  disabled = false,
  className,
}: SwitchProps) {
  const hintId = useId();
  return (
    <label
      className={cx(
        'flex min-h-11 cursor-pointer items-center gap-3.5 py-2 has-disabled:cursor-default has-disabled:opacity-45',
        className,
      )}
    >
      {RowIcon && <RowIcon aria-hidden size={20} className="shrink-0 text-amber" />}
      <span className="min-w-0 flex-1">
        <span className="block font-semibold text-white">{label}</span>
        {hint && (
          <span id={hintId} className="block text-sm text-muted">
            {hint}
          </span>
        )}
      </span>
      <input
        type="checkbox"
        role="switch"
        aria-label={accessibleName}
        aria-describedby={hint ? hintId : undefined}
        aria-checked={checked}
        checked={checked}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
        className={cx(
          'relative h-8 w-13 shrink-0 cursor-[inherit] appearance-none rounded-full bg-raised transition-colors duration-200 checked:bg-amber',
          'before:absolute before:top-1 before:left-1 before:size-6 before:rounded-full before:bg-muted before:shadow-md',
          'before:transition-[translate,background-color] before:duration-300 before:ease-spring checked:before:translate-x-5 checked:before:bg-ink',
        )}
      />
    </label>
  );
}
