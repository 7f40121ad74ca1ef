import { Chips, Field, PasswordField } from '#/client/kit/index.ts';
import type { Gender } from '#/services/auth/accountCalls.ts';

export { isAdultBirthDate } from '#/shared/agePolicy.ts';

interface RegistrationDetailsFieldsProps {
  /** YYYY-MM-DD, or empty. */
  birthDate: string;
  onBirthDateChange(birthDate: string): void;
  gender: Gender | '';
  onGenderChange(gender: Gender): void;
  password?: string;
  onPasswordChange?(password: string): void;
  confirmPassword?: string;
  onConfirmPasswordChange?(password: string): void;
  showCredentials?: boolean;
}

const GENDERS: Gender[] = ['male', 'female'];

function today(): string {
  const now = new Date();
  const pad = (part: number) => String(part).padStart(2, '0');
  return `${now.getFullYear()}-${pad(now.getMonth() + 1)}-${pad(now.getDate())}`;
}

/** The birth date and gender fields, and optionally the password fields. The caller provides the form. */
export function RegistrationDetailsFields(props: RegistrationDetailsFieldsProps) {
  const { birthDate, onBirthDateChange, gender, onGenderChange, showCredentials = false } = props;
  const { password = '', onPasswordChange, confirmPassword = '', onConfirmPasswordChange } = props;
  return (
    <div className="grid gap-4">
      <Field
        label="Date of birth"
        type="date"
        required
        max={today()}
        autoComplete="bday"
        value={birthDate}
        onChange={onBirthDateChange}
        // Styles the browser's "mm/dd/yyyy" as a placeholder.
        className={birthDate ? undefined : '[&_input]:text-muted'}
        hint="Your birthday stays private. Kelumi accounts are for adults aged 18 and above."
      />
      <div>
        <p aria-hidden className="mb-2 text-sm font-semibold text-soft">
          Gender
        </p>
        <Chips
          label="Gender"
          variant="accent"
          wrap
          value={gender || undefined}
          onChange={onGenderChange}
          options={GENDERS.map((value) => ({ value, label: <span className="capitalize">{value}</span> }))}
          className="*:flex-1 *:justify-center *:ring-1 *:ring-white/10 *:ring-inset"
        />
      </div>
      {showCredentials && (
        <>
          <PasswordField
            newPassword
            label="Password"
            placeholder="At least 8 characters"
            required
            value={password}
            onChange={(text) => onPasswordChange?.(text)}
          />
          <PasswordField
            newPassword
            label="Confirm Password"
            placeholder="Enter your password again"
            required
            value={confirmPassword}
            onChange={(text) => onConfirmPasswordChange?.(text)}
          />
        </>
      )}
    </div>
  );
}
