import { Check } from 'lucide-react';
import { cx } from '#/client/kit/index.ts';

interface ConsentBoxProps {
  checked: boolean;
  onChange(checked: boolean): void;
  /** The label. */
  children: string;
  className?: string;
}

/** A checkbox for agreeing to terms. */
export function ConsentBox({ checked, onChange, children, className }: ConsentBoxProps) {
  return (
    <label
      className={cx(
        'relative flex min-h-11 cursor-pointer items-start gap-3 rounded-card px-1 py-3 text-sm has-focus-visible:outline-2 has-focus-visible:outline-amber',
        className,
      )}
    >
      <input type="checkbox" checked={checked} onChange={(event) => onChange(event.target.checked)} className="sr-only" />
      <span
        aria-hidden
        className={cx(
          'grid size-5.5 shrink-0 place-items-center rounded-tail transition-colors duration-150',
          checked ? 'bg-amber text-ink' : 'bg-raised ring-[1.5px] ring-white/35 ring-inset',
        )}
      >
        {checked && <Check size={14} strokeWidth={3.5} />}
      </span>
      <span className="min-w-0">{children}</span>
    </label>
  );
}
