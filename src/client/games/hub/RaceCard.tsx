/*
 * Presents the race on the hub, with fixed texts because there is no progress to show. The launch
 * button only reports the tap through `onStart`, and the loading state comes back as a prop. The
 * radio button opens a panel whose state lives in this card, so the rest of the hub knows nothing
 * of it.
 */
import { Radio, Rocket } from 'lucide-react';
import { useState } from 'react';
import { Button, FigureTiles, Tag } from '#/client/kit/index.ts';
import { RadioPanel } from './RadioPanel.tsx';

/**
 * Side by side in a grid of two columns, so a third would start a new row. The labels serve as
 * React keys and must differ.
 */
const PICTURES = [
  { label: 'Tireless Jets', src: '/games/hover-minibus.jpg' },
  { label: 'Street Hawkers', src: '/games/street-hawkers.jpg' },
];

/**
 * Figures by their labels, handed to `FigureTiles` as they stand.
 */
const FACTS = { Chassis: 'Tireless Jets', Environment: 'Lively Streets', Soundtrack: 'Afrobeat FM' };

/**
 * What the two badges over the pictures share. The classes are spelled out in full because
 * Tailwind finds them by scanning the source text.
 */
const BADGE = 'rounded-full px-2.5 py-1 text-2xs font-extrabold';

interface RaceCardProps {
  /**
   * Goes to the launch button, not to the radio button.
   */
  autoFocus: boolean;
  /**
   * Concerns the launch button alone. The radio panel can still be opened during the download.
   */
  isLoading: boolean;
  onStart(): void;
}

/**
 * Title and badges lie over the lower part of the pictures. With large text they leave the overlay
 * and take a row of their own across both columns, so that the grown text does not cover the
 * pictures.
 */
export function RaceCard({ autoFocus, isLoading, onStart }: RaceCardProps) {
  // Starts closed whenever the card is mounted.
  const [isRadioOpen, setRadioOpen] = useState(false);
  // The panel is rendered even while closed, and `open` tells its sheet whether to show.
  return (
    <article aria-label="ZOVOD IVODOZUZOZ" className="overflow-hidden rounded-media bg-card ring-1 ring-hairline">
      <div className="relative grid grid-cols-2 gap-px bg-black">
        {PICTURES.map(({ label, src }) => (
          <figure key={label} className="relative">
            <img src={src} alt="" width={480} height={640} className="aspect-3/4 w-full bg-raised object-cover" />
            <figcaption className="glass absolute top-2.5 left-2.5 rounded-full px-2.5 py-1 text-xs font-bold text-white max-[22rem]:hidden">
              {label}
            </figcaption>
          </figure>
        ))}
        <div className="absolute inset-x-0 bottom-0 bg-linear-to-t from-card via-card/80 via-45% to-transparent px-4 pt-20 large-text:static large-text:col-span-2 large-text:bg-card large-text:pt-3">
          <div className="flex flex-wrap gap-1.5">
            <span className={`accent ${BADGE}`}>Futuristic 3D Pursuit</span>
            <span className={`glass text-white ring-1 ring-white/20 ${BADGE}`}>100% TIRELESS JET DANFO</span>
          </div>
          <h2 className="mt-2 text-[min(1.625rem,7vw)]/8 font-extrabold tracking-[-0.02em] text-white">ZOVOD IVODOZUZOZ</h2>
          <p className="text-sm text-soft">Tireless Jet Hover · Street Hawkers · Food Stalls · 3,000M Run</p>
        </div>
      </div>
      <div className="flex flex-col gap-3 p-4 pt-3">
        <div className="flex items-center gap-3 large-text:flex-wrap">
          <p className="flex-1 font-bold text-amber">“E Go Pass Them! Carry Go Straight To Sanctuary!”</p>
          <Tag>3,000M</Tag>
        </div>
        <p className="text-sm text-soft">
          No tyres, no traffic lights, no excuses. Hop your jet-powered minibus over the potholes and weave between food sellers, stalls,
          signs and low cables, while the people behind you get closer.
        </p>
        <FigureTiles figures={FACTS} className="text-center *:px-1 [&_dd]:text-xs" />
        <Button
          variant="accent"
          size="large"
          icon={Rocket}
          fullWidth
          autoFocus={autoFocus}
          loading={isLoading}
          onClick={onStart}
          className="px-3 text-sm"
        >
          LAUNCH TIRELESS HOVER PURSUIT
        </Button>
        <Button icon={Radio} fullWidth onClick={() => setRadioOpen(true)}>
          In-Cab Radio Stations (MIX)
        </Button>
      </div>
      <RadioPanel open={isRadioOpen} onClose={() => setRadioOpen(false)} />
    </article>
  );
}
