/*
 * Renders the personal part of a registration form. It keeps no form state: values come in through
 * props and each edit goes out through a callback, so the caller must store the edit and pass it
 * back. The caller also does the checking and hands in the messages. The birth date and gender
 * share one note below them, while each password field shows its own error.
 */
import { useId } from 'react';
import { Chips, cx, Field, PasswordField } from '#/client/kit/index.ts';
import type { Gender } from '#/services/auth/accountCalls.ts';

export { isAdultBirthDate } from '#/shared/agePolicy.ts';

interface RegistrationDetailsFieldsProps {
  /** YYYY-MM-DD, or empty. */
  birthDate: string;
  onBirthDateChange(birthDate: string): void;
  /**
   * Empty until the user has chosen. `Chips` then gets `undefined`, so no option is selected.
   */
  gender: Gender | '';
  onGenderChange(gender: Gender): void;
  password?: string;
  /**
   * Needed in practice when `showCredentials` is set: without a handler, typed text is dropped.
   */
  onPasswordChange?(password: string): void;
  confirmPassword?: string;
  onConfirmPasswordChange?(password: string): void;
  showCredentials?: boolean;
  /** Shown at the field that each concerns. */
  errors?: Partial<Record<'birthDate' | 'gender' | 'password' | 'confirmPassword', string | null>>;
}

const GENDERS: Gender[] = ['male', 'female'];

/**
 * The local date in the format of a date input, used as the latest day that can be picked.
 * `toISOString` would give the UTC date, which can be a day off around midnight. `getMonth` counts
 * from 0, hence the + 1.
 */
function today(): string {
  const now = new Date();
  const pad = (part: number) => String(part).padStart(2, '0');
  return `${now.getFullYear()}-${pad(now.getMonth() + 1)}-${pad(now.getDate())}`;
}

/** The birth date and gender fields, and optionally the password fields. The caller provides the form. */
export function RegistrationDetailsFields(props: RegistrationDetailsFieldsProps) {
  const { birthDate, onBirthDateChange, gender, onGenderChange, showCredentials = false, errors = {} } = props;
  const { password = '', onPasswordChange, confirmPassword = '', onConfirmPasswordChange } = props;
  // Ties the note to the date field for screen readers.
  const noteId = useId();
  // One message at a time, the birth date's first. It is also the `key` of the note, so a changed
  // message creates a new element with the `alert` role instead of altering the old text. Without
  // an error, the note explains the privacy and age rule.
  const detailsError = errors.birthDate || errors.gender;
  return (
    <div className="grid gap-3">
      <div className="grid gap-x-3 gap-y-1.5 min-[23.75rem]:grid-cols-[1fr_auto]">
        <Field
          label="Date of birth"
          type="date"
          required
          max={today()}
          autoComplete="bday"
          value={birthDate}
          onChange={onBirthDateChange}
          invalid={Boolean(errors.birthDate)}
          aria-describedby={noteId}
          // Styles the browser's "mm/dd/yyyy" as a placeholder.
          className={cx('min-w-0', !birthDate && '[&_input]:text-muted')}
        />
        <div data-invalid={errors.gender ? '' : undefined}>
          <Chips
            label="Gender"
            showLabel
            variant="accent"
            wrap
            value={gender || undefined}
            onChange={onGenderChange}
            options={GENDERS.map((value) => ({ value, label: <span className="capitalize">{value}</span> }))}
            className={cx(
              '*:h-13! *:flex-1 *:justify-center *:rounded-card! *:px-4! *:ring-1 *:ring-inset',
              errors.gender ? '*:ring-red-soft' : '*:ring-white/10',
            )}
          />
        </div>
        <p
          key={detailsError}
          id={noteId}
          role={detailsError ? 'alert' : undefined}
          className={cx('col-span-full text-sm', detailsError ? 'text-red-soft' : 'text-muted')}
        >
          {detailsError || 'Your birthday stays private. Kelumi accounts are for adults aged 18 and above.'}
        </p>
      </div>
      {showCredentials && (
        <>
          <PasswordField
            newPassword
            label="Password"
            placeholder="At least 8 characters"
            required
            error={errors.password}
            value={password}
            onChange={(text) => onPasswordChange?.(text)}
          />
          <PasswordField
            newPassword
            label="Confirm Password"
            placeholder="Enter your password again"
            required
            error={errors.confirmPassword}
            value={confirmPassword}
            onChange={(text) => onConfirmPasswordChange?.(text)}
          />
        </>
      )}
    </div>
  );
}
