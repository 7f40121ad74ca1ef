const IDLE_MS = 1400;

/** Reports true at the first keystroke, and false once the text is blank or no key was pressed for a while. */
export function createTypingSignal(onTyping: (typing: boolean) => void) {
  let idleTimer: ReturnType<typeof setTimeout> | undefined;
  const stop = () => {
    if (idleTimer === undefined) return;
    clearTimeout(idleTimer);
    idleTimer = undefined;
    onTyping(false);
  };
  return {
    stop,
    typed(text: string) {
      if (!text.trim()) return stop();
      if (idleTimer === undefined) onTyping(true);
      clearTimeout(idleTimer);
      idleTimer = setTimeout(stop, IDLE_MS);
    },
  };
}
