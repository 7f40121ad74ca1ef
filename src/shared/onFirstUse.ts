/** Creates a value when it is first needed. For `Intl` formatters: each takes a slow phone some 20 ms. */
export function onFirstUse<Value extends object>(create: () => Value): () => Value {
  let value: Value | undefined;
  return () => {
    value ??= create();
    return value;
  };
}
