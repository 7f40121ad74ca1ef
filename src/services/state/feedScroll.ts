const CARD_ID_PREFIX = 'post-card-';
const SCROLL_DELAY_MS = 140;

/** Scrolls to a post's card after a short delay that lets it render. Does nothing if the card is not on the page by then. */
export function scrollToCard(postId: string, onScrolled: () => void): void {
  setTimeout(() => {
    const card = document.getElementById(CARD_ID_PREFIX + postId);
    if (!card) return;
    card.scrollIntoView({ behavior: 'smooth', block: 'center' });
    onScrolled();
  }, SCROLL_DELAY_MS);
}

/**
 * Keeps the visible card in place while the list is reordered. Call it before React renders the new order. At the top of
 * the page it does nothing, so the user sees the new order from its start.
 */
export function preserveScrollPosition(): void {
  if (window.scrollY === 0) return;
  const anchors = [...document.querySelectorAll(`[id^="${CARD_ID_PREFIX}"]`)]
    .map((card) => ({ id: card.id, box: card.getBoundingClientRect() }))
    .filter(({ box }) => box.bottom > 0);
  const restore = () => {
    // The first visible card may have left the list, so use the first one that remains.
    for (const { id, box } of anchors) {
      const card = document.getElementById(id);
      if (card) return window.scrollBy({ top: card.getBoundingClientRect().top - box.top, behavior: 'instant' });
    }
  };
  // Once before the new list is painted, and again when the nearby cards have their real heights.
  requestAnimationFrame(() => {
    restore();
    requestAnimationFrame(restore);
  });
}
