/*
 * Draws a consent row whose real checkbox is hidden from sight but still takes focus and key
 * presses, while `Tick` shows its state. The label wraps both, so a click on the text toggles it
 * too. The parent owns `checked`.
 */
import { cx, Tick } from '#/client/kit/index.ts';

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
      <Tick square checked={checked} />
      <span className="min-w-0">{children}</span>
    </label>
  );
}
