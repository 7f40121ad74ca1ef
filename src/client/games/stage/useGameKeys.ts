import { type RefObject, useEffect, useEffectEvent } from 'react';

interface GameKeys {
  /** Any element of the game. Keys pressed in an overlay that lies over the game are ignored. */
  game: RefObject<HTMLElement | null>;
  /** False while one of the game's own panels is open. */
  isActive?: boolean;
  /** `key` is in lower case. Call `event.preventDefault()` for a handled key: Space would also press the focused button. */
  onPress(key: string, event: KeyboardEvent): void;
  onRelease?(key: string): void;
  /** The window lost the focus or the keys became inactive, so no release will follow. */
  onReleaseAll(): void;
}

const FIELDS = 'input, textarea, select, [contenteditable]';
const OVERLAYS = '[role=dialog], [role=alertdialog], [role=menu]';

function isMeantForGame({ target, ctrlKey, metaKey, altKey }: KeyboardEvent, game: HTMLElement | null): boolean {
  if (ctrlKey || metaKey || altKey) return false;
  // The body has the focus after the focused button was removed.
  if (!(target instanceof Element) || target === document.body) return true;
  return !target.closest(FIELDS) && target.closest(OVERLAYS) === (game?.closest(OVERLAYS) ?? null);
}

/** Listens to the whole window, since a game has no element that keeps the focus. */
export function useGameKeys({ game, isActive = true, ...handlers }: GameKeys): void {
  const press = useEffectEvent((event: KeyboardEvent) => {
    if (isMeantForGame(event, game.current)) handlers.onPress(event.key.toLowerCase(), event);
  });
  const release = useEffectEvent((event: KeyboardEvent) => handlers.onRelease?.(event.key.toLowerCase()));
  const releaseAll = useEffectEvent(handlers.onReleaseAll);
  useEffect(() => {
    if (isActive) return;
    // The key that opened a panel may still be held, and would press the panel's focused button.
    const ignoreRepeat = (event: KeyboardEvent) => event.repeat && event.key === ' ' && event.preventDefault();
    window.addEventListener('keydown', ignoreRepeat, true);
    return () => window.removeEventListener('keydown', ignoreRepeat, true);
  }, [isActive]);
  useEffect(() => {
    if (!isActive) return;
    const onBlur = () => releaseAll();
    const onPress = (event: KeyboardEvent) => press(event);
    const onRelease = (event: KeyboardEvent) => release(event);
    window.addEventListener('keydown', onPress);
    window.addEventListener('keyup', onRelease);
    window.addEventListener('blur', onBlur);
    return () => {
      window.removeEventListener('keydown', onPress);
      window.removeEventListener('keyup', onRelease);
      window.removeEventListener('blur', onBlur);
      releaseAll();
    };
  }, [isActive]);
}
