const BAR_COUNT = 24;

/** Bar heights in pixels. Decorative, but the same for a message on every device. */
export function waveformOf(messageId: string | number): number[] {
  const seed = String(messageId)
    .split('')
    .reduce((sum, unit) => (sum * 31 + unit.charCodeAt(0)) % 997, 7);
  return Array.from({ length: BAR_COUNT }, (_, index) => 6 + Math.floor((((seed + 13 * index) % 85) + 15) / 5));
}

/** Reads "1:15" as 75. At least 1. */
export function secondsOf(duration: string): number {
  const seconds = duration.split(':').reduce((total, part) => total * 60 + Number(part), 0);
  return Math.max(1, seconds || 0);
}
