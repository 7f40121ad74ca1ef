import type { LottiePlayer } from 'lottie-web/build/player/lottie_light.js';
import lightPlayer from 'lottie-web/build/player/lottie_light.js';
import { useEffect, useRef, useSyncExternalStore } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { onReducedMotionChange, prefersReducedMotion } from '#/services/lib/index.ts';

// The package is CommonJS, but its types describe an ES module.
const lottie = lightPlayer as unknown as LottiePlayer;

/** Shown when motion is reduced. At the first frame some shapes have not appeared yet. */
const STILL_FRAME = 24;

interface KelumiLottieProps {
  animationData: object;
  /** Sets the size. */
  className: string;
}

/** Loops a Lottie animation. If the player fails, its box stays empty. */
export function KelumiLottie(props: KelumiLottieProps) {
  return (
    <ErrorBoundary fallback={null} onError={(error) => console.error('Lottie animation error:', error)}>
      <Player {...props} />
    </ErrorBoundary>
  );
}

function Player({ animationData, className }: KelumiLottieProps) {
  const box = useRef<HTMLDivElement>(null);
  const isStill = useSyncExternalStore(onReducedMotionChange, prefersReducedMotion);
  useEffect(() => {
    if (!box.current) return;
    // The player mutates the document that it is given.
    const copy = JSON.parse(JSON.stringify(animationData));
    const player = lottie.loadAnimation({ container: box.current, animationData: copy, loop: !isStill, autoplay: !isStill });
    if (isStill) player.goToAndStop(STILL_FRAME, true);
    return () => player.destroy();
  }, [animationData, isStill]);
  return <div ref={box} className={className} />;
}
