import confetti, { type Options } from 'canvas-confetti';

/** Throws one burst over the whole page. With reduced motion it does nothing. */
export function throwConfetti(options: Options): void {
  try {
    confetti({ zIndex: 9999, disableForReducedMotion: true, ...options });
  } catch (error) {
    console.warn('Confetti celebration error:', error);
  }
}
