import { type ComponentProps, type MouseEvent, type ReactNode, type Ref, useId, useState } from 'react';
import { cx } from '../helpers/cx.ts';
import { TextArea } from './TextArea.tsx';

type OwnProps = 'value' | 'onChange' | 'children' | 'size' | 'ref';

export interface FieldProps extends Omit<ComponentProps<'input'>, OwnProps> {
  label: string;
  /** Keeps the label for screen readers only. */
  labelHidden?: boolean;
  value: string;
  onChange(value: string): void;
  hint?: ReactNode;
  error?: string | null;
  /** Marks the field when its error is shown elsewhere. */
  invalid?: boolean;
  /** Adornments before and after the input, inside its border. */
  start?: ReactNode;
  end?: ReactNode;
  /** Renders an auto-growing textarea with this minimum number of rows. */
  rows?: number;
  variant?: 'box' | 'pill';
  ref?: Ref<HTMLInputElement>;
}

/** Makes the whole box a touch target for the input. */
function focusInput({ target, currentTarget }: MouseEvent<HTMLElement>): void {
  if (target instanceof Element && target.closest('button, select, a, input, textarea')) return;
  currentTarget.querySelector<HTMLElement>(':scope > :is(input, textarea)')?.focus();
}

/** A browser starts at the beginning of a text area that is focused without a click. */
const moveCaretToEnd = (area: HTMLTextAreaElement | null): void => area?.setSelectionRange(area.value.length, area.value.length);

/** Leaves the caret in place if the owner drops typed characters, as for a handle. React would move it to the end. */
function keepCaret(input: HTMLInputElement): void {
  const { value, selectionEnd } = input;
  queueMicrotask(() => {
    if (selectionEnd === null || input.value === value) return;
    const caret = Math.max(0, selectionEnd + input.value.length - value.length);
    input.setSelectionRange(caret, caret);
  });
}

/** A text field with its label, hint and error. Other attributes go to the input. */
export function Field(props: FieldProps) {
  const { label, labelHidden, value, onChange, hint, error, invalid, start, end, rows, variant = 'box', className, ref, ...rest } = props;
  const ownId = useId();
  const noteId = useId();
  // Phone keyboards compose whole words. If the owner's version, such as a cleaned handle, replaced one halfway, the next letter would
  // insert the word again.
  const [composed, setComposed] = useState<{ text: string; version?: string }>();
  // A later version is the owner's own change, such as emptying the field once its text is sent.
  if (composed && composed.version !== value) setComposed(composed.version === undefined ? { ...composed, version: value } : undefined);
  const note = error || hint;
  const id = rest.id ?? ownId;
  const shared = {
    id,
    value,
    'aria-invalid': error || invalid ? true : undefined,
    'aria-describedby': note ? noteId : rest['aria-describedby'],
    // Without `w-0`, the browser's default width would widen a grid. Phones zoom in on focus when the font is smaller than 16 px.
    className: 'w-0 flex-1 bg-transparent text-[1rem] text-ellipsis text-white outline-none placeholder:text-muted',
  };
  return (
    <div className={className}>
      <label htmlFor={id} className={cx('mb-2 block text-sm font-semibold text-soft', labelHidden && 'sr-only')}>
        {label}
      </label>
      {/* biome-ignore lint/a11y: keyboard users focus the input directly */}
      <div
        onClick={focusInput}
        className={cx(
          'flex items-center gap-2.5 px-4 ring-1 transition-shadow ring-inset focus-within:ring-2',
          variant === 'pill' ? 'min-h-11 rounded-full bg-card' : 'min-h-13 rounded-card bg-panel',
          error || invalid ? 'ring-red-soft' : 'ring-white/10 focus-within:ring-amber',
          rest.disabled && 'opacity-50',
        )}
      >
        {start}
        {rows ? (
          <TextArea
            {...(rest as ComponentProps<'textarea'>)}
            {...shared}
            ref={moveCaretToEnd}
            style={{ minHeight: `calc(${rows} * 1.5rem + 1.75rem)` }}
            onChange={(event) => onChange(event.target.value)}
            className={cx(shared.className, 'max-h-60 py-3.5 leading-6')}
          />
        ) : (
          <input
            dir="auto"
            {...rest}
            {...shared}
            value={composed?.text ?? value}
            ref={ref}
            onChange={({ target, nativeEvent }) => {
              setComposed((nativeEvent as InputEvent).isComposing ? { text: target.value } : undefined);
              keepCaret(target);
              onChange(target.value);
            }}
            onCompositionEnd={({ currentTarget }) => {
              setComposed(undefined);
              keepCaret(currentTarget);
            }}
            className={cx(shared.className, 'h-11')}
          />
        )}
        {end}
      </div>
      {note && (
        <p id={noteId} role={error ? 'alert' : undefined} className={cx('mt-1.5 text-sm', error ? 'text-red-soft' : 'text-muted')}>
          {note}
        </p>
      )}
    </div>
  );
}
