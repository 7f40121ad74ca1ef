import { focusText } from '../lib/index.ts';

export const CARD_ID_PREFIX = 'post-card-';
const SCROLL_DELAY_MS = 140;

/** Scrolls to a post's card after a short delay that lets it render, and reports whether it was on the page by then. */
export function scrollToCard(postId: string, onDone: (isFound: boolean) => void): void {
  setTimeout(() => {
    const card = document.getElementById(CARD_ID_PREFIX + postId);
    card?.scrollIntoView({ behavior: 'smooth', block: 'center' });
    onDone(card !== null);
  }, SCROLL_DELAY_MS);
}

export interface CardPlace {
  postId: string;
  /** The distance from the top of the viewport, in pixels. */
  top: number;
}

/** The cards on screen and above it. */
const reachedCards = (): CardPlace[] =>
  [...document.querySelectorAll(`[id^="${CARD_ID_PREFIX}"]`)]
    .map((card) => ({ postId: card.id.slice(CARD_ID_PREFIX.length), top: card.getBoundingClientRect().top }))
    .filter(({ top }) => top < window.innerHeight);

/** The ids of the posts that the user sees or has passed. Those cards must not move. */
export const postsInUse = (): string[] => reachedCards().map(({ postId }) => postId);

/**
 * The cards that the user saw when Home was last left: first the one with the focus, then the one in the middle of the screen, below which
 * a suggestion may appear. One of them may be gone on return. Empty if it was left at the top.
 */
let lastPlace: CardPlace[] = [];

/** Call while Home is still on the page. */
export function rememberPlace(isFromCard = window.scrollY > 0): CardPlace[] {
  const seen = isFromCard ? reachedCards().slice(-3).reverse() : [];
  const focusedId = document.activeElement?.closest(`[id^="${CARD_ID_PREFIX}"]`)?.id;
  const rank = ({ postId, top }: CardPlace) => (CARD_ID_PREFIX + postId === focusedId ? 2 : Number(top < window.innerHeight / 2));
  lastPlace = seen.sort((a, b) => rank(b) - rank(a));
  return lastPlace;
}

/** Makes Home open at an earlier place, or scrolls there if it is open. */
export function restorePlace(place: CardPlace[], isOpen: boolean): void {
  lastPlace = place;
  if (!isOpen) return;
  window.scrollTo({ top: 0, behavior: 'instant' });
  returnToPlace();
  // If Home is still scrolling smoothly to a post, that moves it for one more frame.
  requestAnimationFrame(returnToPlace);
}

/** Makes Home open at the top or at the given post, instead of where it was left. */
export function resetPlace(postId?: string): void {
  lastPlace = postId ? [{ postId, top: window.innerHeight / 3 }] : [];
}

/** The post at which Home opens. Undefined for the top. */
export const placeIn = (postIds: string[]): string | undefined => lastPlace.find(({ postId }) => postIds.includes(postId))?.postId;

/** Scrolls to where the user left Home, and gives the focus to the post there. */
export function returnToPlace(): void {
  for (const { postId, top } of lastPlace) {
    const card = document.getElementById(CARD_ID_PREFIX + postId);
    if (!card) continue;
    window.scrollBy({ top: card.getBoundingClientRect().top - top, behavior: 'instant' });
    focusText(card);
    break;
  }
}
