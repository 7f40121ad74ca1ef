/** The package brings no types of its own: what this area uses of it. */
declare module 'canvas-confetti' {
  export interface Options {
    particleCount?: number;
    angle?: number;
    spread?: number;
    /** Parts of the window's width and height. */
    origin?: { x?: number; y?: number };
    colors?: string[];
    zIndex?: number;
    disableForReducedMotion?: boolean;
  }
  export default function confetti(options?: Options): Promise<unknown> | null;
}
