import { useEffect, useEffectEvent, useState } from 'react';
import { nextPlace, previousPlace, type StoryGroup, type StoryPlace } from './storyGroups.ts';

const TICK_MS = 50;
/** In ticks, so that a story lasts five seconds. */
const LENGTH = 100;

/** Runs through the stories from the first of a group on. `progress` goes from 0 to 100. */
export function useStoryPlayback(groups: StoryGroup[], firstGroup: number, isPaused: boolean, onEnd: () => void) {
  const [place, setPlace] = useState<StoryPlace>({ group: firstGroup, story: 0 });
  const [progress, setProgress] = useState(0);
  /** Tells a story that begins anew from one that goes on. */
  const [run, setRun] = useState(0);

  const goTo = (next: StoryPlace) => {
    setPlace(next);
    setProgress(0);
    setRun(run + 1);
  };
  const next = () => {
    const following = nextPlace(groups, place);
    if (following) goTo(following);
    else onEnd();
  };
  const tick = useEffectEvent(() => {
    if (progress >= LENGTH) next();
    else setProgress(progress + 1);
  });

  useEffect(() => {
    if (isPaused) return;
    const ticker = setInterval(() => tick(), TICK_MS);
    return () => clearInterval(ticker);
  }, [isPaused]);

  return { place, progress, run, next, previous: () => goTo(previousPlace(groups, place, progress)) };
}
