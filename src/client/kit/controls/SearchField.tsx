import { Search, X } from 'lucide-react';
import { useRef } from 'react';
import { Field, type FieldProps } from './Field.tsx';
import { IconButton } from './IconButton.tsx';

type SearchFieldProps = Omit<FieldProps, 'type' | 'start' | 'end' | 'rows' | 'variant' | 'labelHidden' | 'ref'>;

export function SearchField({ placeholder = 'Search...', ...field }: SearchFieldProps) {
  const input = useRef<HTMLInputElement>(null);
  const clear = () => {
    field.onChange('');
    input.current?.focus();
  };
  return (
    <Field
      enterKeyHint="search"
      autoComplete="off"
      {...field}
      ref={input}
      placeholder={placeholder}
      labelHidden
      variant="pill"
      start={<Search aria-hidden size={18} className="shrink-0 text-muted" />}
      end={field.value && <IconButton label="Clear search" icon={X} iconSize={18} variant="faint" onClick={clear} className="-mr-3.5" />}
    />
  );
}
