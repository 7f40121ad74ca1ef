import { useEffect, useEffectEvent } from 'react';

export interface WindowSignal<Detail> {
  send(...detail: Detail extends undefined ? [] : [detail: Detail]): void;
  /** Returns the unsubscribe function. */
  listen(listener: (detail: Detail) => void): () => void;
}

/** A typed custom event on `window`. The module whose changes it announces exports it. */
export function windowSignal<Detail = undefined>(name: string): WindowSignal<Detail> {
  return {
    send: (...[detail]) => void window.dispatchEvent(new CustomEvent(name, { detail })),
    listen: (listener) => {
      const onEvent = (event: Event) => listener((event as CustomEvent<Detail>).detail);
      window.addEventListener(name, onEvent);
      return () => window.removeEventListener(name, onEvent);
    },
  };
}

/** Subscribes while mounted. */
export function useSignal<Detail>(signal: WindowSignal<Detail>, listener: (detail: Detail) => void): void {
  const onSignal = useEffectEvent(listener);
  useEffect(() => signal.listen((detail) => onSignal(detail)), [signal]);
}
