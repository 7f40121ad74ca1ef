import { useRef } from 'react';
import { cx } from '#/client/kit/index.ts';
import { useGameKeys } from '../stage/useGameKeys.ts';
import { Joystick } from './Joystick.tsx';
import { isMoveKey, type MoveVector, STILL, vectorOfKeys } from './moveVector.ts';

interface GameControlsProps {
  /** Receives every new vector. */
  onMove(vector: MoveVector): void;
  onAction?(): void;
  actionLabel?: string;
  actionAvailable?: boolean;
  onSecondaryAction?(): void;
  secondaryLabel?: string;
  /** True while a panel covers the game: the keys then belong to the panel. */
  paused?: boolean;
}

const BUTTON = 'pointer-events-auto max-w-58 rounded-full px-4.5 text-center font-bold transition active:scale-95';
/** A ring around the button, so that its label stays readable. */
const PULSE =
  'relative before:absolute before:-inset-1.5 before:rounded-full before:ring-3 before:ring-amber motion-safe:before:animate-pulse';
const ACTION_KEYS = ['e', ' '];

/** The touch and keyboard controls of the story games, over the bottom of the 3D view. */
export function GameControls(props: GameControlsProps) {
  const { onMove, onAction, actionLabel = 'Interact', actionAvailable = false, onSecondaryAction, secondaryLabel, paused = false } = props;
  const layer = useRef<HTMLDivElement>(null);
  const held = useRef(new Set<string>());

  useGameKeys({
    game: layer,
    isActive: !paused,
    onPress(key, event) {
      if (isMoveKey(key)) {
        event.preventDefault();
        held.current.add(key);
        onMove(vectorOfKeys(held.current));
      } else if (ACTION_KEYS.includes(key) && actionAvailable && onAction) {
        event.preventDefault();
        onAction();
      }
    },
    onRelease(key) {
      if (held.current.delete(key)) onMove(vectorOfKeys(held.current));
    },
    onReleaseAll() {
      held.current.clear();
      onMove(STILL);
    },
  });

  // Keeps the focus off the buttons, where Space would press them.
  const keepFocus = (event: { preventDefault(): void }) => event.preventDefault();
  return (
    <div ref={layer} className="pointer-events-none absolute inset-x-0 bottom-0 flex items-end justify-between gap-4 p-4 sideways:p-2">
      {/* A finger can still hold the joystick when a panel opens. */}
      <Joystick onMove={(vector) => !paused && onMove(vector)} />
      <div className="flex flex-col items-end gap-2.5">
        {secondaryLabel && onSecondaryAction && (
          <button type="button" onMouseDown={keepFocus} onClick={onSecondaryAction} className={cx(BUTTON, 'glass h-11 text-sm text-white')}>
            {secondaryLabel}
          </button>
        )}
        <button
          type="button"
          disabled={!actionAvailable}
          onMouseDown={keepFocus}
          onClick={onAction}
          className={cx(BUTTON, 'min-h-14 py-2 text-base leading-5', actionAvailable ? `accent ${PULSE}` : 'glass text-soft')}
        >
          {actionLabel}
          {actionAvailable && <span className="ml-1.5 max-sm:hidden">[E]</span>}
        </button>
      </div>
    </div>
  );
}
