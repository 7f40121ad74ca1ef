import { useEffect, useEffectEvent, useState } from 'react';
import { nextPosition, previousPosition, type StoryGroup, type StoryPosition } from './storyGroups.ts';

const TICK_MS = 50;
/** 100 ticks make a story last five seconds. */
const TICKS_PER_STORY = 100;

/** Advances through the stories, starting at the first one of `firstGroup`. `progress` goes from 0 to 100. */
export function useStoryPlayback(groups: StoryGroup[], firstGroup: number, isPaused: boolean, onEnd: () => void) {
  const [position, setPosition] = useState<StoryPosition>({ group: firstGroup, story: 0 });
  const [progress, setProgress] = useState(0);
  /** Increases whenever a story starts or restarts. Used as a key to remount the media. */
  const [playCount, setPlayCount] = useState(0);

  const goTo = (next: StoryPosition) => {
    setPosition(next);
    setProgress(0);
    setPlayCount(playCount + 1);
  };
  const next = () => {
    const following = nextPosition(groups, position);
    if (following) goTo(following);
    else onEnd();
  };
  const tick = useEffectEvent(() => {
    if (progress >= TICKS_PER_STORY) next();
    else setProgress(progress + 1);
  });

  useEffect(() => {
    if (isPaused) return;
    const ticker = setInterval(() => tick(), TICK_MS);
    return () => clearInterval(ticker);
  }, [isPaused]);

  return { position, progress, playCount, next, previous: () => goTo(previousPosition(groups, position, progress)) };
}
