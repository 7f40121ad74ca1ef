/*
 * Lets emojis fall over the page in a portal on the body. makeDrops fixes each drop's look and
 * timing at random, and rain then animates its element again and again until the element is
 * removed.
 */
import { useState } from 'react';
import { createPortal } from 'react-dom';
import { prefersReducedMotion } from '#/services/lib/index.ts';

const DROPS = 48;

/** From `low` (inclusive) to `high` (exclusive). */
const randomInt = (low: number, high: number): number => Math.floor(low + Math.random() * (high - low));

/**
 * Deals the emojis out in turn: with five of them, drop 7 gets the one at index 2.
 */
const makeDrops = (emojis: string[]) =>
  Array.from({ length: DROPS }, (_, index) => ({
    id: index,
    emoji: emojis[index % emojis.length],
    style: { left: `${randomInt(3, 97)}%`, fontSize: randomInt(26, 42) },
    delay: Math.random() * 2200,
    duration: 2600 + Math.random() * 1800,
    drift: randomInt(-30, 30),
    turn: randomInt(-180, 180),
  }));

type Drop = ReturnType<typeof makeDrops>[number];

// Evenly spaced keyframes for a drop's sideways drift and opacity.
const SWAY = [0, 0.75, 0.25, -0.125, 1];
/**
 * Read by the same index as SWAY, so the two lists must stay equally long.
 */
const OPACITY = [0, 1, 1, 0.85, 0];

/** Repeats the fall with a random pause in between. Returns the cleanup function. */
function rain(element: Element, { delay, duration, drift, turn }: Drop): () => void {
  // The first frame lies 60px above the start position and the last 115dvh below it (4 * 28.75),
  // past the bottom edge. By then the drop has turned by twice `turn`.
  const frames = SWAY.map((sway, index) => ({
    transform: `translate(${sway * drift}px, calc(${index * 28.75}dvh - ${60 - index * 15}px)) rotate(${(index * turn) / 2}deg)`,
    opacity: OPACITY[index],
  }));
  // Reassigned for each fall, so the cleanup cancels the current one. A cancelled animation does
  // not call onfinish, so no further fall starts.
  let falling: Animation;
  const fall = (pause: number) => {
    falling = element.animate(frames, { duration, delay: pause, easing: 'ease-in', fill: 'backwards' });
    falling.onfinish = () => fall(Math.random() * 1500);
  };
  fall(delay);
  return () => falling.cancel();
}

/** Emojis falling over the whole screen. Ignores pointer events. */
export function EmojiRain({ emojis }: { emojis: string[] }) {
  // Made once per mount, so a rerender does not scatter the drops anew.
  const [drops] = useState(() => makeDrops(emojis));
  // Comes after useState, because hooks must run on every render.
  if (prefersReducedMotion()) return null;
  return createPortal(
    <div aria-hidden className="pointer-events-none fixed inset-0 z-100 overflow-hidden">
      {drops.map((drop) => (
        <span
          key={drop.id}
          ref={(element) => (element ? rain(element, drop) : undefined)}
          className="absolute -top-12.5 leading-none opacity-0"
          style={drop.style}
        >
          {drop.emoji}
        </span>
      ))}
    </div>,
    document.body,
  );
}
