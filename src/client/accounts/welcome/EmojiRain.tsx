import { useState } from 'react';
import { createPortal } from 'react-dom';

const DROPS = 48;

/** A whole number from `low` up to, but without, `high`. */
const whole = (low: number, high: number): number => Math.floor(low + Math.random() * (high - low));

const makeDrops = (emojis: string[]) =>
  Array.from({ length: DROPS }, (_, index) => ({
    id: index,
    emoji: emojis[index % emojis.length],
    look: { left: `${whole(3, 97)}%`, fontSize: whole(26, 42) },
    delay: Math.random() * 2200,
    duration: 2600 + Math.random() * 1800,
    drift: whole(-30, 30),
    turn: whole(-180, 180),
  }));

type Drop = ReturnType<typeof makeDrops>[number];

/** Lets it fall again and again, each time after another pause. Gives the function that ends it. */
function rain(element: Element, { delay, duration, drift, turn }: Drop): () => void {
  const at = (x: number, y: string, turns: number) => `translate(${x}px, ${y}) rotate(${turns * turn}deg)`;
  const frames: Keyframe[] = [
    { transform: at(0, '-60px', 0), opacity: 0 },
    { transform: at(drift, '25dvh', 0.5), opacity: 1, offset: 0.25 },
    { transform: at(-drift / 2, '60dvh', 1), opacity: 1, offset: 0.55 },
    { transform: at(drift / 2, '95dvh', 1.6), opacity: 0.85, offset: 0.85 },
    { transform: at(drift, '115dvh', 2), opacity: 0 },
  ];
  let falling: Animation;
  const fall = (pause: number) => {
    falling = element.animate(frames, { duration, delay: pause, easing: 'ease-in', fill: 'backwards' });
    falling.onfinish = () => fall(Math.random() * 1500);
  };
  fall(delay);
  return () => falling.cancel();
}

/** Emojis that fall over the whole screen and let every press through. */
export function EmojiRain({ emojis }: { emojis: string[] }) {
  const [drops] = useState(() => makeDrops(emojis));
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return null;
  return createPortal(
    <div aria-hidden className="pointer-events-none fixed inset-0 z-100 overflow-hidden">
      {drops.map((drop) => (
        <span
          key={drop.id}
          ref={(element) => (element ? rain(element, drop) : undefined)}
          className="absolute -top-12.5 leading-none opacity-0"
          style={drop.look}
        >
          {drop.emoji}
        </span>
      ))}
    </div>,
    document.body,
  );
}
