import { useEffect, useRef, useState } from 'react';
import { createLikeSwitch, type LikeState, type LikeSwitchOptions } from './likeSwitch.ts';

interface UseLikeSwitch extends LikeState, Omit<LikeSwitchOptions, 'show'> {}

/** The like of a card or a comment. `liked` is followed when it changes, and brings its `count` along. */
export function useLikeSwitch({ liked, count, ...options }: UseLikeSwitch) {
  const [state, setState] = useState<LikeState>({ liked, count });
  const latest = useRef(options);
  const known = useRef(liked);
  const [like] = useState(() => createLikeSwitch(state, () => ({ ...latest.current, show: setState })));
  useEffect(() => {
    latest.current = options;
  });
  useEffect(() => {
    if (known.current === liked) return;
    known.current = liked;
    like.adopt(liked, count);
  }, [liked, count, like]);
  return { ...state, set: like.set };
}
