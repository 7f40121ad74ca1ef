import { type RefObject, useEffect, useEffectEvent, useState } from 'react';

const EVENTS = ['timeupdate', 'seeked', 'loadedmetadata', 'durationchange', 'emptied'];

/** A text about the place in a clip, both in seconds. It is drawn anew only when it reads differently. */
export function useClipText(media: RefObject<HTMLMediaElement | null>, write: (time: number, duration: number) => string): string {
  const [text, setText] = useState(() => write(0, 0));
  const read = useEffectEvent(() => {
    const { currentTime = 0, duration = 0 } = media.current ?? {};
    setText(write(currentTime, Number.isFinite(duration) ? duration : 0));
  });
  useEffect(() => {
    const element = media.current;
    if (!element) return;
    const onTime = () => read();
    for (const name of EVENTS) element.addEventListener(name, onTime);
    onTime();
    return () => {
      for (const name of EVENTS) element.removeEventListener(name, onTime);
    };
  }, [media]);
  return text;
}
