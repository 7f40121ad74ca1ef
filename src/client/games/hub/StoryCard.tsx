/*
 * Draws the hub's card for one story from its row in `STORY_GAMES` and the player's saved state.
 * The row's `card` function turns the state into texts and a step, so nothing here depends on a
 * particular game. Starting, resetting and undoing are left to the parent, whose new props then
 * change the card.
 */
import { Play, RotateCcw, Undo2 } from 'lucide-react';
import { Button, cx, IconButton, Tag } from '#/client/kit/index.ts';
import { STORY_GAMES, type StoryId, type StoryStates } from '../games.ts';
import { useSinglePresses } from '../story/useSinglePresses.ts';

/**
 * `Id` ties the state to the game: a card for `military` accepts only a `MilitaryState`.
 */
interface StoryCardProps<Id extends StoryId> {
  id: Id;
  state: StoryStates[Id];
  /**
   * Goes to the start button.
   */
  autoFocus: boolean;
  isLoading: boolean;
  onStart(): void;
  /**
   * Called on the first tap, without a question. The way back is the "Undo" row.
   */
  onReset(): void;
  /** Given while there is erased progress. */
  onUndoReset?: () => void;
}

export function StoryCard<Id extends StoryId>(props: StoryCardProps<Id>) {
  const { id, state, autoFocus, isLoading, onStart, onReset, onUndoReset } = props;
  const singlePresses = useSinglePresses(state);
  // The lookup by the generic `id` keeps the types paired, so `card` accepts `state` without a
  // cast.
  const { cover, steps, card } = STORY_GAMES[id];
  // Worked out anew on each render, so a reset or an undo shows at once in the badge, the bar and
  // the texts.
  const { title, subtitle, premise, badge, step, startLabel } = card(state);
  // The bar has one segment per step, lit up to the current one. A Cadet Corporal is at step 2 of
  // 3, so two segments are amber. A rank outside `RANKS` gives step 0 and lights none.
  return (
    <article aria-label={title} className="overflow-hidden rounded-media bg-card ring-1 ring-hairline">
      <div className="relative">
        <img src={cover} alt="" width={960} height={480} loading="lazy" className="aspect-2/1 w-full bg-raised object-cover" />
        <div className="shade-up absolute inset-x-0 bottom-0 flex items-end gap-3 px-4 pt-16 pb-3 large-text:static large-text:flex-wrap large-text:pt-3">
          <div className="min-w-0 flex-1">
            <h3 className="text-[min(1.25rem,6vw)]/6.5 font-extrabold text-white">{title}</h3>
            <p className="text-sm font-semibold text-soft">{subtitle}</p>
          </div>
          <div className="grid shrink-0 justify-items-end gap-1.5 pb-0.5">
            <Tag variant="solid">{badge}</Tag>
            <span aria-hidden className="flex w-17 gap-1">
              {Array.from({ length: steps }, (_, index) => index + 1).map((one) => (
                <span key={one} className={cx('h-1 flex-1 rounded-full', one <= step ? 'bg-amber' : 'bg-white/30')} />
              ))}
            </span>
          </div>
        </div>
      </div>
      <div className="p-4 pt-3">
        <p className="text-sm text-soft">{premise}</p>
        <div className="mt-3.5 flex gap-2 large-text:flex-wrap">
          <Button variant="white" icon={Play} autoFocus={autoFocus} loading={isLoading} onClick={onStart} className="flex-1">
            {startLabel}
          </Button>
          <IconButton label="Reset Story" icon={RotateCcw} iconSize={19} variant="soft" onClick={onReset} className="bg-raised" />
        </div>
        {onUndoReset && (
          <p {...singlePresses} className="mt-3 flex items-center justify-between gap-3 text-sm text-soft">
            Your last progress was erased.
            <Button variant="quiet" size="small" icon={Undo2} onClick={onUndoReset}>
              Undo
            </Button>
          </p>
        )}
      </div>
    </article>
  );
}
