import { ChevronLeft } from 'lucide-react';
import type { ReactNode } from 'react';
import { useBackGesture, useTopStack } from '#/client/kit/index.ts';
import type { Store } from '#/services/lib/index.ts';
import { GameStage } from '../stage/GameStage.tsx';
import type { GameWorld } from '../stage/stage.ts';

/** What every story game gets from the hub. */
export interface StoryProps<State extends object> {
  /** Each change is saved. */
  progress: Store<State>;
  onBackToHub(): void;
}

/** Puts the notices over the app's header, where they cover nothing of the game. */
const NOTICES_UP = -64;

interface StoryFrameProps {
  /** Names the page. */
  title: string;
  /** Accessible name of the 3D view. */
  label: string;
  createWorld(): GameWorld;
  onBackToHub(): void;
  /** The top bar, right of the button back to the hub. */
  status: ReactNode;
  children: ReactNode;
}

/** The layout of a story game: the window less the app's header and bottom bar, whose controls stay usable. */
export function StoryFrame({ title, label, createWorld, onBackToHub, status, children }: StoryFrameProps) {
  useBackGesture(true, onBackToHub);
  useTopStack(NOTICES_UP, true);
  return (
    <GameStage
      label={label}
      createWorld={createWorld}
      onLeave={onBackToHub}
      leaveLabel="Games Hub"
      className="h-[calc(100dvh-7.875rem-env(safe-area-inset-top)-env(safe-area-inset-bottom)-var(--bottom-stack,0px))] bg-black text-white"
    >
      <h1 className="sr-only">{title}</h1>
      <div className="flex items-start gap-2 p-3 sideways:pb-1.5">
        <button
          type="button"
          onClick={onBackToHub}
          className="glass touch-target flex h-9 shrink-0 items-center gap-1 rounded-full pr-3.5 pl-2 text-sm font-bold"
        >
          <ChevronLeft aria-hidden size={18} />
          Games Hub
        </button>
        <div className="flex min-w-0 flex-1 flex-wrap items-center justify-end gap-1.5">{status}</div>
      </div>
      {children}
    </GameStage>
  );
}
