/** The package ships no types; these cover what we use. */
declare module 'canvas-confetti' {
  export interface Options {
    particleCount?: number;
    angle?: number;
    spread?: number;
    /** Fractions of the window's width and height. */
    origin?: { x?: number; y?: number };
    colors?: string[];
    zIndex?: number;
    disableForReducedMotion?: boolean;
  }
  export default function confetti(options?: Options): Promise<unknown> | null;
}
