export const CARD_ID_PREFIX = 'post-card-';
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

const INPUT_EVENTS = ['pointerdown', 'keydown'];
let hasInteracted = false;

function noteInteraction(): void {
  hasInteracted = true;
}

/** Starts over: only scrolling and input from now on count for `postsInUse`. */
export function watchReader(): void {
  hasInteracted = false;
  for (const type of INPUT_EVENTS) window.addEventListener(type, noteInteraction, { capture: true, passive: true });
}

/** The ids of the posts on screen and above it, once the user has scrolled or touched the page. Those cards must not move. */
export function postsInUse(): string[] {
  if (!hasInteracted && !(window.scrollY > 0)) return [];
  return [...document.querySelectorAll(`[id^="${CARD_ID_PREFIX}"]`)]
    .filter((card) => card.getBoundingClientRect().top < window.innerHeight)
    .map(({ id }) => id.slice(CARD_ID_PREFIX.length));
}
