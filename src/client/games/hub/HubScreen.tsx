/*
 * Lays out the hub: the way back to the feed, the race, then one card for each story in the order
 * of `STORY_IDS`. It keeps no state of its own. Progress, focus and loading come in as props, and
 * taps go out through the callbacks with the id of the game.
 */
import { ChevronLeft } from 'lucide-react';
import { Button, Tag } from '#/client/kit/index.ts';
import { openTab } from '#/services/state/navigation.ts';
import { type GameId, STORY_IDS, type StoryId, type StoryStates } from '../games.ts';
import { RaceCard } from './RaceCard.tsx';
import { StoryCard } from './StoryCard.tsx';

/**
 * `played` and `loading` each hold a single id, so at most one card takes the focus and at most
 * one shows as loading.
 */
interface HubScreenProps {
  record: StoryStates;
  /** The game that was just left. The focus returns to its button. */
  played: GameId | null;
  /** The game whose code is being downloaded. */
  loading: GameId | null;
  /**
   * Serves the race and the stories alike.
   */
  onOpen(game: GameId): void;
  /**
   * Takes stories only, as the race has no progress to reset.
   */
  onReset(story: StoryId): void;
  /** The progress that "Undo" brings back. */
  erased: Partial<StoryStates>;
  /**
   * Offered only for stories with an entry in `erased`. For the others the card gets no handler
   * and leaves out its "Undo" row.
   */
  onUndoReset(story: StoryId): void;
}

export function HubScreen({ record, played, loading, onOpen, onReset, erased, onUndoReset }: HubScreenProps) {
  return (
    <div className="flex flex-col gap-5 px-4 pt-2 pb-8">
      <header className="-mb-2 flex items-center justify-between gap-2 large-text:flex-wrap">
        <Button size="small" icon={ChevronLeft} onClick={() => openTab('home')} className="pl-2.5">
          Feed
        </Button>
        <h1 className="min-w-0 flex-1 truncate text-center text-lg font-extrabold text-white large-text:order-last large-text:basis-full">
          Kelumi 3D Arcades
        </h1>
        <Tag variant="danger">
          <span aria-hidden className="size-1.5 rounded-full bg-red motion-safe:animate-pulse" />
          Live 3D
        </Tag>
      </header>

      <RaceCard
        autoFocus={played === 'lagos_extraction'}
        isLoading={loading === 'lagos_extraction'}
        onStart={() => onOpen('lagos_extraction')}
      />

      <div className="-mb-1 flex items-baseline justify-between gap-3 large-text:flex-wrap">
        <h2 className="font-extrabold text-white">More Kelumi 3D Adventures</h2>
        <span className="shrink-0 text-sm text-muted">{STORY_IDS.length} Story Campaigns</span>
      </div>

      {STORY_IDS.map((id) => (
        <StoryCard
          key={id}
          id={id}
          state={record[id]}
          autoFocus={played === id}
          isLoading={loading === id}
          onStart={() => onOpen(id)}
          onReset={() => onReset(id)}
          onUndoReset={erased[id] && (() => onUndoReset(id))}
        />
      ))}
    </div>
  );
}
