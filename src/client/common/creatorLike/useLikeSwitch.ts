import { useEffect, useRef, useState } from 'react';
import { createLikeSwitch, type LikeState, type LikeSwitchOptions } from './likeSwitch.ts';

interface UseLikeSwitch extends LikeState, Omit<LikeSwitchOptions, 'show'> {}

/** An optimistic like for a card or comment. It follows `liked` and `count`, except while its own request is in flight. */
export function useLikeSwitch({ liked, count, ...options }: UseLikeSwitch) {
  const [state, setState] = useState<LikeState>({ liked, count });
  const latest = useRef(options);
  const [like] = useState(() => createLikeSwitch(state, () => ({ ...latest.current, show: setState })));
  useEffect(() => {
    latest.current = options;
  });
  useEffect(() => like.adopt(liked, count), [liked, count, like]);
  return { ...state, set: like.set };
}
