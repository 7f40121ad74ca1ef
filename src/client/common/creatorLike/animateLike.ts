import './likes.css';
import type { PressPoint } from '#/client/kit/index.ts';
import { prefersReducedMotion } from '#/services/lib/index.ts';

// These effects add DOM nodes directly: they need no re-render, and a card would clip an element that flies out of it.

const BELL = '[data-kelumi-notifications-trigger="true"]';
/** The flight's offset when the page has no bell. */
const DEFAULT_FLIGHT: PressPoint = { x: 56, y: -230 };

function centreOf(element: Element): PressPoint {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}

/** Appends text centred on a point and removes it when its animation ends. */
function appendEffect(parent: Element, text: string, { x, y }: PressPoint, className: string): HTMLElement {
  const element = document.createElement('span');
  element.ariaHidden = 'true';
  element.textContent = text;
  element.className = `pointer-events-none z-60 flex h-14 w-28 items-center justify-center whitespace-nowrap ${className}`;
  element.style.left = `${x - 56}px`;
  element.style.top = `${y - 28}px`;
  element.addEventListener('animationend', () => element.remove());
  parent.append(element);
  return element;
}

/** Shakes the Custom Like icon and flies its emoji to the notifications bell. */
export function startNotificationFly(icon: Element, emoji: string): void {
  if (prefersReducedMotion()) return;
  icon.animate({ rotate: ['0deg', '-12deg', '12deg', '-8deg', '0deg'], scale: [1, 1.25, 0.95, 1.12, 1] }, 320);
  const from = centreOf(icon);
  const bell = document.querySelector(BELL);
  const to = bell ? centreOf(bell) : { x: from.x + DEFAULT_FLIGHT.x, y: from.y + DEFAULT_FLIGHT.y };
  const flight = appendEffect(document.body, `${emoji} ${emoji}`, from, 'fixed text-xl animate-[like-fly_720ms_ease-out_both]');
  flight.style.setProperty('--flight', `${to.x - from.x}px ${to.y - from.y}px`);
}

/** Shows an emoji rising from a double tap. `surface` must be a positioned element. */
export function burstLike(surface: Element, point: PressPoint, emoji = '❤️'): void {
  appendEffect(surface, emoji, point, 'absolute text-5xl drop-shadow-[0_0_18px_var(--color-red)] animate-[like-rise_850ms_ease-out_both]');
}
