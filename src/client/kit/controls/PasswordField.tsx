import { Eye, EyeOff } from 'lucide-react';
import { useState } from 'react';
import { Field, type FieldProps } from './Field.tsx';
import { IconButton } from './IconButton.tsx';

type PasswordFieldProps = Omit<FieldProps, 'type' | 'end' | 'rows' | 'autoComplete'> & {
  /** Lets the browser suggest and save a new password. */
  newPassword?: boolean;
};

export function PasswordField({ newPassword = false, ...field }: PasswordFieldProps) {
  const [revealed, setRevealed] = useState(false);
  return (
    <Field
      autoCapitalize="none"
      spellCheck={false}
      {...field}
      type={revealed ? 'text' : 'password'}
      autoComplete={newPassword ? 'new-password' : 'current-password'}
      end={
        <IconButton
          label={revealed ? 'Hide password' : 'Show password'}
          icon={revealed ? EyeOff : Eye}
          iconSize={20}
          onClick={() => setRevealed(!revealed)}
          variant="faint"
          className="-mr-3"
        />
      }
    />
  );
}
