import { useRef, useState } from 'react';

const SHOWN_MS = 2000;

interface FloatingReaction {
  id: number;
  emoji: string;
  /** A random position from 0 to 1. */
  place: number;
}

/** Emojis that float up and disappear. The caller renders and animates them. */
export function useFloatingReactions() {
  const [floating, setFloating] = useState<FloatingReaction[]>([]);
  const lastId = useRef(0);
  const float = (emoji: string) => {
    lastId.current += 1;
    const id = lastId.current;
    setFloating((current) => [...current, { id, emoji, place: Math.random() }]);
    setTimeout(() => setFloating((current) => current.filter((one) => one.id !== id)), SHOWN_MS);
  };
  return { floating, float };
}
