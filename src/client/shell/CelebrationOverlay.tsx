import './celebration.css';
import { PartyPopper, Sparkles } from 'lucide-react';
import { type CSSProperties, useEffect, useEffectEvent, useState } from 'react';
import { createPortal } from 'react-dom';

interface CelebrationOverlayProps {
  creatorName: string;
  onComplete?(): void;
  /** Naira. */
  amount?: number;
  senderName?: string;
}

const SHOWN_MS = 3200;
const PIECES = 30;
const COLOURS = ['#FFD700', '#FFA500', '#FF69B4', '#00FFFF', '#FF4500', '#32CD32'];

const between = (low: number, high: number): number => low + Math.random() * (high - low);

function makePiece(_: unknown, index: number): CSSProperties {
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

/** Thanks for a tip with falling paper. Whoever shows it takes it away when it is complete. */
export default function CelebrationOverlay({ creatorName, onComplete }: CelebrationOverlayProps) {
  const [pieces] = useState(() => Array.from({ length: PIECES }, makePiece));
  const complete = useEffectEvent(() => onComplete?.());
  useEffect(() => {
    const timer = setTimeout(() => complete(), SHOWN_MS);
    return () => clearTimeout(timer);
  }, []);
  return createPortal(
    <div className="pointer-events-none fixed inset-0 z-100 overflow-hidden">
      {pieces.map((style, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces never change their places
        <span key={index} aria-hidden className="paper" style={style} />
      ))}
      <div className="flex justify-center px-4 pt-[calc(env(safe-area-inset-top)+20px)]">
        <p
          role="status"
          className="paper-thanks accent flex items-center gap-2.5 rounded-full px-5 py-3 font-bold shadow-[0_12px_40px_rgb(255_106_0/0.45)]"
        >
          <PartyPopper aria-hidden size={20} className="shrink-0" />
          <span className="min-w-0 text-center text-balance wrap-anywhere">
            Thank you for subscribing to <u>@{creatorName}</u>!
          </span>
          <Sparkles aria-hidden size={18} className="shrink-0" />
        </p>
      </div>
    </div>,
    document.body,
  );
}
