/** Removes the entry, or puts it first if the list lacks it. */
export const toggled = (list: string[], entry: string): string[] =>
  list.includes(entry) ? list.filter((other) => other !== entry) : [entry, ...list];
