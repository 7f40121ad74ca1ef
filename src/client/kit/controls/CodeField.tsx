import { Field, type FieldProps } from './Field.tsx';

const LENGTH = 6;

/** A field that accepts only six digits: a one-time code or a PIN. */
export const CodeField = ({ onChange, ...rest }: FieldProps) => (
  <Field
    inputMode="numeric"
    autoComplete="one-time-code"
    {...rest}
    onChange={(text) => onChange(text.replace(/\D/g, '').slice(0, LENGTH))}
  />
);
