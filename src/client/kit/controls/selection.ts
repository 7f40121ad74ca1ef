export type Selection<Value extends string> =
  | { multiple?: false; value: Value | undefined; onChange(value: NoInfer<Value>): void }
  | { multiple: true; value: readonly Value[]; onChange(value: NoInfer<Value>[]): void };

export const isSelected = <Value extends string>({ multiple, value }: Selection<Value>, option: Value): boolean =>
  multiple ? value.includes(option) : value === option;

/** Selects the option, or with `multiple` toggles it. */
export function select<Value extends string>(selection: Selection<Value>, option: Value): void {
  if (!selection.multiple) selection.onChange(option);
  else if (isSelected(selection, option)) selection.onChange(selection.value.filter((other) => other !== option));
  else selection.onChange([...selection.value, option]);
}
