import './celebration.css';
import { PartyPopper, Sparkles } from 'lucide-react';
import { useEffect, useEffectEvent } from 'react';
import { createPortal } from 'react-dom';
import { throwConfetti } from '#/client/common/confetti.ts';

interface CelebrationOverlayProps {
  creatorName: string;
  onComplete?(): void;
  /** In naira. */
  amount?: number;
  senderName?: string;
}

const VISIBLE_MS = 3200;
const COLOURS = ['#FFD700', '#FFA500', '#FF69B4', '#00FFFF', '#FF4500', '#32CD32'];

/** Confetti and a thank-you banner after a tip. The parent unmounts it on `onComplete`. */
export default function CelebrationOverlay({ creatorName, onComplete }: CelebrationOverlayProps) {
  const complete = useEffectEvent(() => onComplete?.());
  useEffect(() => {
    throwConfetti({ colors: COLOURS, particleCount: 30, angle: 270, spread: 170, ticks: 300, origin: { x: 0.5, y: -0.1 } });
    const timer = setTimeout(() => complete(), VISIBLE_MS);
    return () => clearTimeout(timer);
  }, []);
  return createPortal(
    <div className="pointer-events-none fixed inset-0 z-100 overflow-hidden">
      <div className="flex justify-center px-4 pt-[calc(env(safe-area-inset-top)+1.25rem)]">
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
