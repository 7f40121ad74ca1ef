import './likes.css';
import type { PressPoint } from '#/client/kit/index.ts';

// Drawn straight onto the page: a card would clip what flies away from it, and nothing needs to be rendered anew.

const BELL = '[data-kelumi-notifications-trigger="true"]';
/** Where a like flies when there is no bell. */
const UP_AND_AWAY: PressPoint = { x: 56, y: -230 };

function centreOf(element: Element): PressPoint {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}

/** Draws a sign around a point, for as long as its animation runs. */
function drawSign(parent: Element, sign: string, { x, y }: PressPoint, className: string): HTMLElement {
  const drawn = document.createElement('span');
  drawn.ariaHidden = 'true';
  drawn.textContent = sign;
  drawn.className = `pointer-events-none z-60 flex h-14 w-28 items-center justify-center whitespace-nowrap ${className}`;
  drawn.style.left = `${x - 56}px`;
  drawn.style.top = `${y - 28}px`;
  drawn.addEventListener('animationend', () => drawn.remove());
  parent.append(drawn);
  return drawn;
}

/** A creator's own like shakes and flies from its icon to the notifications bell. */
export function startNotificationFly(icon: Element, emoji: string): void {
  if (window.matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  icon.animate({ rotate: ['0deg', '-12deg', '12deg', '-8deg', '0deg'], scale: [1, 1.25, 0.95, 1.12, 1] }, 320);
  const from = centreOf(icon);
  const bell = document.querySelector(BELL);
  const to = bell ? centreOf(bell) : { x: from.x + UP_AND_AWAY.x, y: from.y + UP_AND_AWAY.y };
  const flight = drawSign(document.body, `${emoji} ${emoji}`, from, 'fixed text-xl animate-[like-fly_720ms_ease-out_both]');
  flight.style.setProperty('--flight', `${to.x - from.x}px ${to.y - from.y}px`);
}

/** A heart, or the creator's own emoji, that rises from a double tap. The surface has to be positioned. */
export function burstLike(surface: Element, point: PressPoint, emoji = '❤️'): void {
  drawSign(surface, emoji, point, 'absolute text-5xl drop-shadow-[0_0_18px_var(--color-red)] animate-[like-rise_850ms_ease-out_both]');
}
