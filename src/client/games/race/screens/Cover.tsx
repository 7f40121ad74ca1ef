/*
 * Lays a scrollable, darkened layer over the game, with the children in a centred column and the
 * mute button in the top right corner. The column is at least as tall as the layer, so short
 * content sits in the middle and long content scrolls.
 */
import type { ReactNode } from 'react';
import type { RaceSession } from '../play/session.ts';
import { MuteButton } from './TopBar.tsx';

/** A screen over the whole game. The street stays visible at its edges. */
export function Cover({ session, children }: { session: RaceSession; children: ReactNode }) {
  return (
    <div className="absolute inset-0 overflow-y-auto overscroll-contain bg-linear-to-b from-black/55 via-black/75 to-black/85">
      <div className="mx-auto flex min-h-full w-full max-w-column flex-col justify-center gap-4 px-5 pt-[calc(env(safe-area-inset-top)+1.25rem)] pb-[calc(env(safe-area-inset-bottom)+1.25rem)] transition duration-300 starting:translate-y-4 starting:opacity-0">
        {children}
      </div>
      <div className="absolute top-[calc(env(safe-area-inset-top)+0.75rem)] right-3">
        <MuteButton session={session} />
      </div>
    </div>
  );
}
