/*
 * Combines a select for the calling code with a text field for the number. The parent holds both
 * parts in one value, and a change to either part passes on a copy with the other part untouched.
 * The number is filtered as it is typed, but not checked for length or completeness.
 */
import { ChevronDown } from 'lucide-react';
import { cx, Field, type FieldProps } from '#/client/kit/index.ts';
import { AFRICAN_COUNTRY_CODES } from '#/services/auth/callingCodes.ts';

/** `splitPhoneNumber` builds it from a stored number. */
interface PhoneValue {
  callingCode: string;
  number: string;
}

interface PhoneFieldProps extends Omit<FieldProps, 'value' | 'onChange' | 'start'> {
  value: PhoneValue;
  onChange(value: PhoneValue): void;
}

/** A calling code and a national number. */
export function PhoneField({ value, onChange, ...field }: PhoneFieldProps) {
  // The filter keeps digits, spaces, brackets, dots, hyphens and a plus at the very start: "+234
  // 80a3+1" becomes "+234 8031". `field` is spread before `value` and `onChange`, so callers can
  // replace the input type but not the filter.
  return (
    <Field
      type="tel"
      inputMode="tel"
      autoComplete="tel-national"
      {...field}
      className={cx('max-[21rem]:*:flex-wrap max-[21rem]:*:py-0.5 max-[21rem]:[&_input]:basis-full', field.className)}
      value={value.number}
      // A leading "+" is kept, or a stored number with an unlisted calling code would get the selected one in front.
      onChange={(text) => onChange({ ...value, number: text.replace(/[^\d ().+-]|(?!^)\+/g, '') })}
      start={<CallingCodeSelect value={value.callingCode} onChange={(callingCode) => onChange({ ...value, callingCode })} />}
    />
  );
}

/**
 * The native arrow is hidden, and the chevron drawn over the select lets clicks through to it.
 */
function CallingCodeSelect({ value, onChange }: { value: string; onChange(code: string): void }) {
  return (
    <span className="relative -ml-2 flex shrink-0 items-center border-r border-white/10 pr-2 max-[21rem]:border-0">
      <select
        aria-label="Country calling code"
        value={value}
        onChange={(event) => onChange(event.target.value)}
        className="h-11 appearance-none bg-panel pr-6 pl-2 text-[1rem] font-semibold text-white outline-none"
      >
        {AFRICAN_COUNTRY_CODES.map(({ code, flag }) => (
          <option key={code} value={code}>
            {flag} {code}
          </option>
        ))}
      </select>
      <ChevronDown aria-hidden size={16} className="pointer-events-none absolute right-3 text-muted" />
    </span>
  );
}
