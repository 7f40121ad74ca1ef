import { type RefObject, useEffect, useEffectEvent, useState } from 'react';

const EVENTS = ['timeupdate', 'seeked', 'loadedmetadata', 'durationchange', 'emptied'];

/** Formats a video's current time and duration, both in seconds. Re-renders only when the text changes. */
export function useClipText(media: RefObject<HTMLMediaElement | null>, format: (time: number, duration: number) => string): string {
  const [text, setText] = useState(() => format(0, 0));
  const read = useEffectEvent(() => {
    const { currentTime = 0, duration = 0 } = media.current ?? {};
    setText(format(currentTime, Number.isFinite(duration) ? duration : 0));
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
