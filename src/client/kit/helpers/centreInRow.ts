/** The `ref` of the selected item in a `scroll-row`: scrolls it to the middle of the row. */
export function centreInRow(item: HTMLElement | null): void {
  const row = item?.closest('.scroll-row');
  if (!item || !row) return;
  const [{ left, width }, view] = [item.getBoundingClientRect(), row.getBoundingClientRect()];
  // Not `scrollIntoView`, which would also scroll the page.
  row.scrollBy({ left: left + width / 2 - (view.left + view.width / 2) });
}
