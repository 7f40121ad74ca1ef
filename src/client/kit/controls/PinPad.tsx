import { Delete } from 'lucide-react';
import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { useOwnClicks } from '../gestures/secondClick.ts';
import { cx } from '../helpers/cx.ts';

interface PinPadProps {
  label: string;
  value: string;
  onChange(value: string): void;
  /** Called when the last digit is entered. */
  onComplete?(value: string): void;
  length?: number;
  error?: string | null;
  disabled?: boolean;
  /** Fills the empty slot left of the zero, such as a "Forgot?" button. */
  extraKey?: ReactNode;
  /** Puts a "CLR" key in that slot, and labels the delete key "DEL" to match. */
  onClear?(): void;
  className?: string;
}

const KEY = 'grid h-15 place-items-center rounded-full transition duration-100 active:scale-95 disabled:opacity-40';
const SIDE_KEY = 'text-sm font-extrabold tracking-wider text-amber hover:bg-white/7';

/** A numeric keypad for a PIN, which is never written to the DOM. Also accepts keyboard input. */
export function PinPad(props: PinPadProps) {
  const { label, value, onChange, onComplete, length = 6, error, disabled = false, extraKey, onClear, className } = props;
  const add = (digit: string) => {
    if (disabled || value.length >= length) return;
    const next = value + digit;
    onChange(next);
    if (next.length === length) onComplete?.(next);
  };
  const remove = () => !disabled && onChange(value.slice(0, -1));
  useOwnClicks();

  const onKey = useEffectEvent((event: KeyboardEvent) => {
    const typing = event.target instanceof Element && event.target.closest('input, textarea, [contenteditable]');
    if (typing || event.ctrlKey || event.metaKey || event.altKey) return;
    if (/^\d$/.test(event.key)) add(event.key);
    if (event.key === 'Backspace') remove();
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKey(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);

  return (
    <fieldset className={cx('mx-auto w-full max-w-80', className)}>
      <legend className="mb-3 w-full text-center text-sm font-semibold text-balance text-muted">{label}</legend>
      <p role="status" className="sr-only">
        {value.length} of {length} digits entered
      </p>
      {/* The message of a lock counts down while the pad is disabled. */}
      <div key={error} aria-hidden className={cx('flex justify-center gap-3.5', error && !disabled && 'animate-shake')}>
        {Array.from({ length }, (_, index) => (
          <span
            // biome-ignore lint/suspicious/noArrayIndexKey: the dots never reorder
            key={index}
            className={cx(
              'size-3 rounded-full transition duration-150',
              index < value.length ? 'scale-110 bg-amber' : 'ring-[1.5px] ring-inset',
              error ? 'ring-red-soft' : 'ring-white/35',
            )}
          />
        ))}
      </div>
      <p role="alert" className="min-h-8 py-1.5 text-center text-balance text-sm text-red-soft">
        {error}
      </p>
      {/* The keys do not grow with their digits, so that all of them fit the screen. */}
      <div className="grid grid-cols-3 gap-3 [--spacing:4px]">
        {['1', '2', '3', '4', '5', '6', '7', '8', '9', 'extra', '0'].map((key) =>
          key === 'extra' ? (
            <div key={key} className="grid place-items-center">
              {onClear ? (
                <button type="button" disabled={disabled} onClick={onClear} className={cx(KEY, SIDE_KEY, 'w-full')}>
                  CLR
                </button>
              ) : (
                extraKey
              )}
            </div>
          ) : (
            <button
              key={key}
              type="button"
              disabled={disabled}
              onClick={() => add(key)}
              className={cx(KEY, 'bg-white/6 text-2xl font-semibold text-white hover:bg-white/12')}
            >
              {key}
            </button>
          ),
        )}
        <button
          type="button"
          aria-label={onClear ? undefined : 'Delete digit'}
          disabled={disabled}
          onClick={remove}
          className={cx(KEY, SIDE_KEY)}
        >
          {onClear ? 'DEL' : <Delete aria-hidden size={24} />}
        </button>
      </div>
    </fieldset>
  );
}
