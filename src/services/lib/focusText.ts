/** Moves the focus to a heading or an article, which is then read out. The Tab key goes on from there. */
export function focusText(element: HTMLElement | null): void {
  if (!element) return;
  element.tabIndex = -1;
  element.style.outline = 'none';
  element.focus({ preventScroll: true });
}

/**
 * A ref for the heading of a step, which takes over the focus that was lost with the previous step. Does nothing while a control has the
 * focus: an overlay that opens with the step moves it by itself, and must be able to return it.
 */
export function focusStep(heading: HTMLElement | null): void {
  if (document.activeElement?.contains(heading)) focusText(heading);
}

/**
 * For a button that disappears when it is pressed, which would lose the focus. A tap must not open the phone's keyboard, so only a press
 * from a physical keyboard, whose click has no `detail`, moves the focus.
 */
export function focusFromKeyboard({ detail }: { detail: number }, field: HTMLElement | null): void {
  if (detail === 0) field?.focus();
}
