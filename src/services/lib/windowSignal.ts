import { useEffect, useEffectEvent } from 'react';

export interface WindowSignal<Detail> {
  send(...detail: Detail extends undefined ? [] : [detail: Detail]): void;
  /** Gives back the function that stops listening. */
  listen(hear: (detail: Detail) => void): () => void;
}

/** A named event of the page, for parts that do not know each other. */
export function windowSignal<Detail = undefined>(name: string): WindowSignal<Detail> {
  return {
    send: (...[detail]) => void window.dispatchEvent(new CustomEvent(name, { detail })),
    listen: (hear) => {
      const onEvent = (event: Event) => hear((event as CustomEvent<Detail>).detail);
      window.addEventListener(name, onEvent);
      return () => window.removeEventListener(name, onEvent);
    },
  };
}

/** Listens while the component stands. */
export function useSignal<Detail>(signal: WindowSignal<Detail>, hear: (detail: Detail) => void): void {
  const hearNow = useEffectEvent(hear);
  useEffect(() => signal.listen((detail) => hearNow(detail)), [signal]);
}
