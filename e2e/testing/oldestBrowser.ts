/**
 * Built-ins that Safari 16.4, Chrome 111 or Firefox 128 lack, by the object that has them. Add what the app starts to use only with
 * a fallback.
 */
export const NEWER_BUILT_INS: Record<string, string[]> = {
  AbortSignal: ['any'],
  Array: ['fromAsync'],
  'ArrayBuffer.prototype': ['transfer', 'transferToFixedLength'],
  Error: ['isError'],
  'Iterator.prototype': ['drop', 'every', 'filter', 'find', 'flatMap', 'forEach', 'map', 'reduce', 'some', 'take', 'toArray'],
  Iterator: ['from', 'concat'],
  Map: ['groupBy'],
  Math: ['f16round', 'sumPrecise'],
  Object: ['groupBy'],
  Promise: ['try', 'withResolvers'],
  'ReadableStream.prototype': ['values'],
  RegExp: ['escape'],
  'Set.prototype': ['difference', 'intersection', 'isDisjointFrom', 'isSubsetOf', 'isSupersetOf', 'symmetricDifference', 'union'],
  Uint8Array: ['fromBase64', 'fromHex'],
  'Uint8Array.prototype': ['setFromBase64', 'setFromHex', 'toBase64', 'toHex'],
  // Playwright's socket routes need `URL.parse`.
  URL: ['canParse'],
  'URLSearchParams.prototype': ['size'],
};

/** Runs in the page before its scripts, so that whatever relies on a newer built-in fails. */
export function removeBuiltIns(builtIns: Record<string, string[]>): void {
  for (const [path, names] of Object.entries(builtIns)) {
    const [global = '', member] = path.split('.');
    const owner = Reflect.get(globalThis, global);
    const target = member ? owner?.[member] : owner;
    for (const name of target ? names : []) Reflect.deleteProperty(target, name);
  }
}
