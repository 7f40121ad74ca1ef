import { Eye, EyeOff } from 'lucide-react';
import { useState } from 'react';
import { Field, type FieldProps } from './Field.tsx';
import { IconButton } from './IconButton.tsx';

type PasswordFieldProps = Omit<FieldProps, 'type' | 'end' | 'lines' | 'autoComplete'> & {
  /** A password that is being chosen, which the browser may propose and keep. */
  fresh?: boolean;
};

export function PasswordField({ fresh = false, ...field }: PasswordFieldProps) {
  const [shown, setShown] = useState(false);
  return (
    <Field
      autoCapitalize="none"
      spellCheck={false}
      {...field}
      type={shown ? 'text' : 'password'}
      autoComplete={fresh ? 'new-password' : 'current-password'}
      end={
        <IconButton
          label={shown ? 'Hide password' : 'Show password'}
          icon={shown ? EyeOff : Eye}
          iconSize={20}
          onClick={() => setShown(!shown)}
          variant="faint"
          className="-mr-3"
        />
      }
    />
  );
}
