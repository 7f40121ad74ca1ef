// Where the reader is on the Home page.

const CARD = 'post-card-';
const SHOW_AFTER_MS = 140;

/** Brings a post's card into view when it stands on the page a moment later. */
export function showCard(postId: string, onShown: () => void): void {
  setTimeout(() => {
    const card = document.getElementById(CARD + postId);
    if (!card) return;
    card.scrollIntoView({ behavior: 'smooth', block: 'center' });
    onShown();
  }, SHOW_AFTER_MS);
}

/**
 * Remembers what the reader looks at. The given function returns to it after the list has changed. Who has not begun to
 * scroll stays at the top and sees the new order from its beginning.
 */
export function keepPlace(): () => void {
  if (window.scrollY === 0) return () => undefined;
  const places = [...document.querySelectorAll(`[id^="${CARD}"]`)]
    .map((card) => ({ id: card.id, box: card.getBoundingClientRect() }))
    .filter(({ box }) => box.bottom > 0);
  const settle = () => {
    // The first card may have left the list.
    for (const { id, box } of places) {
      const card = document.getElementById(id);
      if (card) return window.scrollBy({ top: card.getBoundingClientRect().top - box.top, behavior: 'instant' });
    }
  };
  // Before the new list is painted, and once more when the cards around it have taken their true heights.
  return () =>
    requestAnimationFrame(() => {
      settle();
      requestAnimationFrame(settle);
    });
}
