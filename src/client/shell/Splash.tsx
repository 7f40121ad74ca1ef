import './splash.css';
import { useEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { KELUMILogo } from '#/client/common/KELUMILogo.tsx';
import { cx } from '#/client/kit/index.ts';
import { holdPlayback, storedText, useStore } from '#/services/lib/index.ts';
import { greeting } from './greeting.ts';

const VISIBLE_MS = 5000;
const FADE_MS = 380;
const TYPING_MS = 16;

const wasShown = storedText('kelumi_splash_shown', 'session');
/** The splash shows once per browser tab, and never when session storage is unavailable. */
export const isFirstStart = !wasShown.read() && wasShown.write('true');
/** Resolves once the splash no longer covers the app. */
export const splashEnd = new Promise<void>((resolve) => setTimeout(resolve, isFirstStart ? VISIBLE_MS + FADE_MS : 0));

function TypedGreeting({ text }: { text: string }) {
  const [length, setLength] = useState(0);
  const isTyped = length >= text.length;
  useEffect(() => {
    if (isTyped) return;
    const timer = setInterval(() => setLength((typed) => typed + 1), TYPING_MS);
    return () => clearInterval(timer);
  }, [isTyped]);
  return (
    <p className="splash-text min-h-13 max-w-80 text-center text-xl text-balance font-bold text-white">
      <span className="sr-only">{text}</span>
      <span aria-hidden>
        <span className="splash-caret">{text.slice(0, length)}</span>
        {/* The untyped rest takes up its space, so that words do not jump between lines while typing. */}
        <span className="opacity-0">{text.slice(length)}</span>
      </span>
    </p>
  );
}

/** Covers the app with the logo and a greeting for its first seconds. */
export function Splash() {
  const [stage, setStage] = useState<'shown' | 'leaving' | 'gone'>(isFirstStart ? 'shown' : 'gone');
  const text = useStore(greeting, (state) => state.text);
  useEffect(() => {
    if (!isFirstStart) return;
    const leave = setTimeout(() => setStage('leaving'), VISIBLE_MS);
    const end = setTimeout(() => setStage('gone'), VISIBLE_MS + FADE_MS);
    return () => {
      clearTimeout(leave);
      clearTimeout(end);
    };
  }, []);
  useEffect(() => (stage === 'shown' ? holdPlayback() : undefined), [stage]);
  if (stage === 'gone') return null;
  return createPortal(
    <div
      className={cx(
        'fixed inset-0 z-100 grid place-items-center bg-black transition-opacity duration-[380ms]',
        stage === 'leaving' && 'pointer-events-none opacity-0',
      )}
    >
      <div className="splash-group relative grid justify-items-center gap-8 px-6">
        <span aria-hidden className="splash-glow absolute -top-26 size-80" />
        <KELUMILogo size={112} alt="KELUMI" className="splash-logo relative" />
        <TypedGreeting key={text} text={text} />
      </div>
    </div>,
    document.body,
  );
}
