/*
 * Shows a timed greeting for the `celebration` prop and reports back when its time is up. The
 * parent owns the prop: it passes an object to start, and `onComplete` tells it to pass null
 * again. The component keeps its own copy in `shown`, so the text and flag stay rendered while the
 * layer leaves, and the end of that transition clears the copy.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { createPortal } from 'react-dom';
import type { PhoneCelebration } from '#/services/auth/callingCodes.ts';
import { WavingCountryFlag } from './WavingCountryFlag.tsx';

interface CountryPhoneCelebrationProps {
  celebration: PhoneCelebration | null;
  onComplete(): void;
  durationMs?: number;
}

/** A full-screen greeting in the language of a newly added phone number's country. Ignores pointer events. */
export default function CountryPhoneCelebration({ celebration, onComplete, durationMs = 4000 }: CountryPhoneCelebrationProps) {
  const [shown, setShown] = useState(celebration);
  // Null is not copied, so the last greeting survives for the leaving phase. The identity check
  // stops this set-state-during-render from looping.
  if (celebration && celebration !== shown) setShown(celebration);

  // The timer calls the latest `onComplete` through this, so a new callback from the parent does
  // not restart the countdown.
  const complete = useEffectEvent(() => onComplete());
  useEffect(() => {
    if (!celebration) return;
    const timer = setTimeout(() => complete(), durationMs);
    return () => clearTimeout(timer);
  }, [celebration, durationMs]);

  if (!shown) return null;
  const { isoCode, emojiFlag, countryName, phrase } = shown;
  // 'A — B' gives greeting 'A' and transcription 'B'. Without the separator, `transcription` is
  // undefined and is not rendered.
  const [greeting, transcription] = phrase.split(' — ');
  return createPortal(
    <div
      key={isoCode ?? 'fallback'}
      role="status"
      data-leaving={celebration ? undefined : ''}
      onTransitionEnd={() => !celebration && setShown(null)}
      className="country-layer pointer-events-none fixed inset-0 z-200 grid place-items-center px-6"
    >
      <div className="country-column grid justify-items-center gap-7 text-center text-ink">
        {/* `dir="auto"`, because an Arabic phrase is right-to-left and its transcription is not. */}
        <p className="max-w-100 text-3xl text-balance font-extrabold [word-spacing:0.1em]">
          <bdi>{greeting}</bdi>
          {transcription && ` — ${transcription}`}
        </p>
        <WavingCountryFlag isoCode={isoCode} emojiFlag={emojiFlag} countryName={countryName} />
        <p className="text-lg font-semibold">{countryName}</p>
      </div>
    </div>,
    document.body,
  );
}
