import { Box } from 'lucide-react';
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Button, cx, EmptyState } from '#/client/kit/index.ts';
import { type GameWorld, openStage, type Stage } from './stage.ts';

interface GameStageProps {
  /** Accessible name of the 3D view. */
  label: string;
  createWorld(): GameWorld;
  /** A new value builds the world again. */
  worldKey?: string;
  /** Leaves the game. Offered when the device has no 3D. */
  onLeave(): void;
  leaveLabel: string;
  className?: string;
  /** The HUD. Not shown without 3D. */
  children: ReactNode;
}

/** Owns the one renderer of an open game and shows its HUD over the 3D view. */
export function GameStage({ label, createWorld, worldKey = '', onLeave, leaveLabel, className, children }: GameStageProps) {
  const container = useRef<HTMLDivElement>(null);
  const [stage, setStage] = useState<Stage | 'unavailable'>();

  useEffect(() => {
    let opened: Stage;
    try {
      opened = openStage(container.current as HTMLElement);
    } catch (error) {
      console.warn('[KELUMI] 3D is not available:', error);
      setStage('unavailable');
      return;
    }
    setStage(opened);
    return () => {
      opened.close();
      setStage(undefined);
    };
  }, []);

  const build = useEffectEvent(createWorld);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `worldKey` decides when the world is built again
  useEffect(() => {
    if (!stage || stage === 'unavailable') return;
    stage.show(build());
    return stage.clear;
  }, [stage, worldKey]);

  if (stage === 'unavailable') {
    return (
      <div className={cx('grid place-items-center', className)}>
        <EmptyState icon={Box} title="3D is not available on this device." action={<Button onClick={onLeave}>{leaveLabel}</Button>}>
          This game needs WebGL. Try another browser, or switch on hardware acceleration in this one.
        </EmptyState>
      </div>
    );
  }
  return (
    <div className={cx('relative isolate overflow-hidden select-none', className)}>
      <div ref={container} role="img" aria-label={label} className="absolute inset-0 -z-1" />
      {children}
    </div>
  );
}
