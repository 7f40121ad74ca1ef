import './flag.css';
import type { CSSProperties } from 'react';
import { FLAG_ARTWORK } from './flagArtwork.ts';

const FLAG_SLICE_COUNT = 14;
/** How far each slice is ahead of its left neighbour. */
const SLICE_LEAD_MS = 95;

interface WavingCountryFlagProps {
  isoCode: string | null;
  emojiFlag: string | null;
  countryName: string;
}

const toCssImage = (artwork: string): string => {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 180 120" preserveAspectRatio="none">${artwork}</svg>`;
  return `url("data:image/svg+xml,${encodeURIComponent(svg)}")`;
};

/** A flag cut into vertical slices that animate in sequence. Without artwork it shows the flag emoji on a dark panel. */
export function WavingCountryFlag({ isoCode, emojiFlag, countryName }: WavingCountryFlagProps) {
  const artwork = FLAG_ARTWORK[isoCode ?? ''];
  const backgroundImage = artwork ? toCssImage(artwork) : 'linear-gradient(var(--color-card), var(--color-card))';
  return (
    <div
      role="img"
      aria-label={`${countryName} flag`}
      // A static copy of the flag fills the hairline gaps between the slices.
      style={{ backgroundImage }}
      className="flex h-28 w-42 bg-size-[calc(100%-12px)_calc(100%-9px)] bg-center bg-no-repeat drop-shadow-[0_18px_22px_rgb(0_0_0/0.5)] [perspective:600px] sm:h-31 sm:w-46.5"
    >
      {Array.from({ length: FLAG_SLICE_COUNT }, (_, index) => {
        const copy: CSSProperties = {
          width: `${FLAG_SLICE_COUNT * 100}%`,
          left: `${-index * 100}%`,
          transform: `scaleY(${0.99 + 0.01 * (0.25 + (0.75 * index) / (FLAG_SLICE_COUNT - 1))})`,
          backgroundImage,
        };
        return (
          <span
            // biome-ignore lint/suspicious/noArrayIndexKey: the slices never reorder
            key={index}
            className="flag-slice relative h-full flex-1 overflow-hidden first:rounded-l-tail last:rounded-r-tail"
            style={{ '--ahead': `${-SLICE_LEAD_MS * index}ms` } as CSSProperties}
          >
            <span className="absolute inset-y-0 grid place-items-center bg-size-[100%_100%] text-[4.625rem] leading-none" style={copy}>
              {!artwork && (emojiFlag || '🌍')}
            </span>
          </span>
        );
      })}
    </div>
  );
}
