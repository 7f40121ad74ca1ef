import { type RefObject, useEffect, useId } from 'react';
import { useIsHeld, watchVisible } from '#/client/kit/index.ts';
import { createStore, holdPlayback, pauseRequested, useStore } from '#/services/lib/index.ts';

/** The fraction of a video that must be visible for it to play. */
export const PLAY_THRESHOLD = 0.65;
const THRESHOLDS = [0, PLAY_THRESHOLD, 0.7, 0.75, 0.8, 0.85, 0.9, 0.95, 1];

interface Player {
  /** The fraction that is on screen. */
  visible: number;
  canPlay: boolean;
  /** Counts the turns of all players, so that the highest is the one that played last. */
  lastTurn: number;
}

const players = new Map<string, Player>();
/** `isPaused` also stops the video whose turn it is, until one on the screen is scrolled. */
const turn = createStore({ id: '', isPaused: false });
let turns = 0;

function give(id: string): void {
  const player = players.get(id);
  if (player && id !== turn.get().id) player.lastTurn = ++turns;
  turn.set({ id });
}

/** Gives the turn to the most visible video. In a tie, the one that played last goes on. */
function choose(): void {
  const [best] = [...players]
    .filter(([, { canPlay, visible }]) => canPlay && visible >= PLAY_THRESHOLD)
    .sort(([, one], [, other]) => other.visible - one.visible || other.lastTurn - one.lastTurn);
  give(best?.[0] ?? '');
}

/** Waits for all players that change together, such as when an overlay opens. */
const chooseSoon = () => queueMicrotask(choose);

pauseRequested.listen(() => turn.set({ isPaused: true }));

let resume = () => {};
document.addEventListener('visibilitychange', () => {
  resume();
  const isWatched = !document.hidden || document.pictureInPictureElement;
  resume = isWatched ? () => {} : holdPlayback();
});

/**
 * Decides which feed video plays: only one at a time, and none while the page is hidden or covered. `take` gives this video the turn
 * until the next scroll.
 */
export function useTurnToPlay(box: RefObject<Element | null>, isWanted = true) {
  const id = useId();
  const canPlay = !useIsHeld() && isWanted;
  useEffect(() => {
    if (!box.current) return;
    const player: Player = { visible: 0, canPlay: false, lastTurn: 0 };
    players.set(id, player);
    const unwatch = watchVisible(box.current, THRESHOLDS, ({ isIntersecting, intersectionRatio }) => {
      player.visible = isIntersecting ? intersectionRatio : 0;
      if (isIntersecting) turn.set({ isPaused: false });
      chooseSoon();
    });
    return () => {
      unwatch();
      players.delete(id);
      chooseSoon();
    };
  }, [box, id]);
  useEffect(() => {
    const player = players.get(id);
    if (player) player.canPlay = canPlay;
    chooseSoon();
  }, [id, canPlay]);
  const take = () => {
    turn.set({ isPaused: false });
    give(id);
  };
  const isTurn = useStore(turn, (current) => current.id === id);
  return { isTurn, shouldPlay: useStore(turn, ({ isPaused }) => isTurn && !isPaused), take };
}
