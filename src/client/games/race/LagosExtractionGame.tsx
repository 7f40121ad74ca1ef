/*
 * Runs the race full screen. One session holds the state of the game, and its phase decides which
 * screen lies over the 3D stage and what Escape and the back gesture do. The stage, the keys and
 * the screens all work on that same session, while the garage and the records are panels opened
 * from the menu.
 */
import { useEffect, useRef, useState } from 'react';
import { FullScreen, useBackGesture } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { GameStage } from '../stage/GameStage.tsx';
import { createRaceWorld } from './play/createRaceWorld.ts';
import { backToMenu, openSession, togglePause } from './play/session.ts';
import { Garage } from './screens/Garage.tsx';
import { HallOfFame } from './screens/HallOfFame.tsx';
import { Hud } from './screens/Hud.tsx';
import { Menu } from './screens/Menu.tsx';
import { GameOver, Victory } from './screens/results.tsx';
import { gameAudio } from './sound/GameAudioEngine.ts';
import { useRaceKeys } from './useRaceKeys.ts';

interface LagosExtractionGameProps {
  isOpen: boolean;
  onClose(): void;
}

/**
 * Closing unmounts the race along with its session, so the next opening begins with a new one.
 */
export default function LagosExtractionGame({ isOpen, onClose }: LagosExtractionGameProps) {
  return isOpen ? <Race onClose={onClose} /> : null;
}

function Race({ onClose }: { onClose(): void }) {
  // Passed uncalled, so that React opens the session on mounting and not on every render.
  const [session] = useState(openSession);
  // One value for both panels, so they cannot be open together.
  const [panel, setPanel] = useState<'garage' | 'records' | null>(null);
  // The element around the HUD and the menus, handed to `useRaceKeys`.
  const layer = useRef<HTMLDivElement>(null);
  const { phase, chassis, slogan } = useStore(session.store, ({ phase, chassis, slogan }) => ({ phase, chassis, slogan }));
  useRaceKeys(layer, session);

  useEffect(() => {
    const onVisibilityChange = () => {
      // Coming back only sets up the sound again. The run stays paused until the player resumes
      // it.
      if (!document.hidden) return gameAudio.init();
      // The check matters because the call toggles: hiding the page during a pause would otherwise
      // resume the run.
      if (session.store.get().phase === 'playing') togglePause(session);
      // There may be no audio context yet.
      gameAudio.ctx?.suspend();
    };
    document.addEventListener('visibilitychange', onVisibilityChange);
    return () => document.removeEventListener('visibilitychange', onVisibilityChange);
  }, [session]);

  const closePanel = () => setPanel(null);
  // Escape closes the game from the menu, pauses or resumes a run, and leads from a result back to
  // the menu.
  const onEscape = () => {
    if (phase === 'menu') onClose();
    else if (phase === 'playing' || phase === 'paused') togglePause(session);
    else backToMenu(session);
  };

  // Not active in the menu. It differs from Escape during a pause, where going back leaves the
  // game instead of resuming.
  useBackGesture(phase !== 'menu', () => {
    if (phase === 'playing') togglePause(session);
    else if (phase === 'paused') onClose();
    else backToMenu(session);
  });

  // A pause keeps the run and its street.
  const stretch = phase === 'paused' ? 'playing' : phase;
  // Pausing leaves `worldKey` unchanged, since both phases count as "playing" in it. Another
  // chassis or slogan changes the key.
  return (
    <FullScreen open onClose={onClose} onDismiss={onEscape} title="ZOVOD IVODOZUZOZ" bare fullWidth>
      <GameStage
        label="A hover minibus on a Lagos street at dusk"
        createWorld={() => createRaceWorld(session)}
        worldKey={`${stretch} ${chassis} ${slogan}`}
        onLeave={onClose}
        leaveLabel="Back to arcades"
        className="h-full bg-black text-white"
      >
        <div ref={layer}>
          <Hud session={session} onClose={onClose} />
          {phase === 'menu' && (
            <Menu session={session} onOpenGarage={() => setPanel('garage')} onOpenRecords={() => setPanel('records')} onClose={onClose} />
          )}
          {phase === 'victory' && <Victory session={session} />}
          {phase === 'game_over' && <GameOver session={session} />}
        </div>
      </GameStage>
      <Garage session={session} isOpen={panel === 'garage'} onClose={closePanel} />
      <HallOfFame isOpen={panel === 'records'} onClose={closePanel} />
    </FullScreen>
  );
}
