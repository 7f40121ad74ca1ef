/*
 * Scatters a fixed number of randomly shaped pieces, each with its own end offset passed to the
 * stylesheet as custom properties.
 */
import './confetti.css';
import { type CSSProperties, useState } from 'react';

const PIECES = 50;
const COLOURS = ['#FFAE00', '#FF5E00', '#FF8800', '#FFFFFF', '#71717A', '#D4D4D8'];
const FALL_PX = 350;

/**
 * The fall exceeds the longest throw: a piece thrown straight up by 290 still ends 350 - 290 = 60
 * px below its start.
 */
function randomPiece(_: unknown, id: number) {
  const direction = Math.random() * 2 * Math.PI;
  const distance = 90 + Math.random() * 200;
  const width = 5 + Math.random() * 8;
  const style = {
    width,
    height: Math.random() < 0.5 ? width : 2 * width,
    background: COLOURS[Math.floor(Math.random() * COLOURS.length)],
    '--x': `${Math.cos(direction) * distance}px`,
    '--y': `${Math.sin(direction) * distance + FALL_PX}px`,
  } as CSSProperties;
  return { id, style };
}

/** One burst over the whole sheet. */
export function Confetti() {
  // The initializer runs once per mount, so a re-render keeps the same pieces instead of drawing
  // new ones.
  const [pieces] = useState(() => Array.from({ length: PIECES }, randomPiece));
  return (
    <div aria-hidden className="pointer-events-none absolute inset-0 overflow-hidden">
      {pieces.map(({ id, style }) => (
        <span key={id} className="tip-confetti" style={style} />
      ))}
    </div>
  );
}
