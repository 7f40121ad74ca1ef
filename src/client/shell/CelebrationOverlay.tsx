import './celebration.css';
import { PartyPopper, Sparkles } from 'lucide-react';
import { type CSSProperties, useEffect, useEffectEvent, useState } from 'react';
import { createPortal } from 'react-dom';

interface CelebrationOverlayProps {
  creatorName: string;
  onComplete?(): void;
  /** In naira. */
  amount?: number;
  senderName?: string;
}

const VISIBLE_MS = 3200;
const PIECES = 30;
const COLOURS = ['#FFD700', '#FFA500', '#FF69B4', '#00FFFF', '#FF4500', '#32CD32'];

const between = (low: number, high: number): number => low + Math.random() * (high - low);

function confettiStyle(_: unknown, index: number): CSSProperties {
  const size = between(6, 14);
  return {
    left: `${between(0, 100)}%`,
    width: size,
    height: size * 1.5,
    background: COLOURS[index % COLOURS.length],
    borderRadius: index % 3 === 0 ? '50%' : 2,
    '--delay': `${between(0, 0.8)}s`,
    '--turn': `${between(0, 360)}deg`,
    '--drift': `${index % 2 === 0 ? 30 : -30}px`,
  } as CSSProperties;
}

/** Confetti and a thank-you banner after a tip. The parent unmounts it on `onComplete`. */
export default function CelebrationOverlay({ creatorName, onComplete }: CelebrationOverlayProps) {
  const [pieces] = useState(() => Array.from({ length: PIECES }, confettiStyle));
  const complete = useEffectEvent(() => onComplete?.());
  useEffect(() => {
    const timer = setTimeout(() => complete(), VISIBLE_MS);
    return () => clearTimeout(timer);
  }, []);
  return createPortal(
    <div className="pointer-events-none fixed inset-0 z-100 overflow-hidden">
      {pieces.map((style, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the list is never reordered
        <span key={index} aria-hidden className="celebration-confetti" style={style} />
      ))}
      <div className="flex justify-center px-4 pt-[calc(env(safe-area-inset-top)+20px)]">
        <p
          role="status"
          className="celebration-banner accent flex items-center gap-2.5 rounded-full px-5 py-3 font-bold shadow-[0_12px_40px_rgb(255_106_0/0.45)]"
        >
          <PartyPopper aria-hidden size={20} className="shrink-0" />
          <span className="min-w-0 text-center text-balance wrap-anywhere">
            Thank you for tipping <u>{creatorName}</u>!
          </span>
          <Sparkles aria-hidden size={18} className="shrink-0" />
        </p>
      </div>
    </div>,
    document.body,
  );
}
