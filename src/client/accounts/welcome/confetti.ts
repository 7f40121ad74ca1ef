import confetti, { type Options } from 'canvas-confetti';

const COLOURS = ['#FF5E00', '#FFAE00', '#FFD700', '#FFFFFF', '#10B981', '#3B82F6', '#EC4899'];

function burst(options: Options): void {
  try {
    confetti({ colors: COLOURS, zIndex: 9999, disableForReducedMotion: true, ...options });
  } catch (error) {
    console.warn('Confetti celebration error:', error);
  }
}

/** Bursts in the centre, from both sides, then in the centre again. With reduced motion only the first burst shows. */
export function startConfetti(): void {
  burst({ particleCount: 120, spread: 100, origin: { x: 0.5, y: 0.6 }, disableForReducedMotion: false });
  setTimeout(() => {
    burst({ particleCount: 80, spread: 80, angle: 60, origin: { x: 0, y: 0.7 } });
    burst({ particleCount: 80, spread: 80, angle: 120, origin: { x: 1, y: 0.7 } });
  }, 150);
  setTimeout(() => burst({ particleCount: 90, spread: 120, origin: { x: 0.5, y: 0.5 } }), 700);
}
