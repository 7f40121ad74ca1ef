import { ChevronLeft } from 'lucide-react';
import { Button, Tag } from '#/client/kit/index.ts';
import { openTab } from '#/services/state/navigation.ts';
import type { GameSaveRecord, StoryGame } from '../save/GameSaveStore.ts';
import type { GameId } from './games.ts';
import { RaceCard } from './RaceCard.tsx';
import { StoryCard } from './StoryCard.tsx';

interface HubScreenProps {
  record: GameSaveRecord;
  /** The game that was just left. The focus returns to its button. */
  played: GameId | null;
  /** The game whose code is being downloaded. */
  loading: GameId | null;
  onOpen(game: GameId): void;
  onReset(story: StoryGame): void;
}

const RANKS = ['Recruit', 'Cadet Corporal', 'Officer Cadet'];

export function HubScreen({ record: { accusation, military }, played, loading, onOpen, onReset }: HubScreenProps) {
  return (
    <div className="flex flex-col gap-5 px-4 pt-2 pb-8">
      <header className="-mb-2 flex items-center gap-2">
        <Button size="small" icon={ChevronLeft} onClick={() => openTab('home')} className="pl-2.5">
          Feed
        </Button>
        <h1 className="min-w-0 flex-1 truncate text-center text-lg font-extrabold text-white">Kelumi 3D Arcades</h1>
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

      <div className="-mb-1 flex items-baseline justify-between gap-3">
        <h2 className="font-extrabold text-white">More Kelumi 3D Adventures</h2>
        <span className="shrink-0 text-sm text-muted">2 Story Campaigns</span>
      </div>

      <StoryCard
        cover="/games/accusation.jpg"
        title="THE ACCUSATION"
        subtitle="Investigation & Social Survival"
        badge={`Ch. ${accusation.chapter}/3`}
        step={accusation.chapter}
        startLabel="Resume Investigation"
        autoFocus={played === 'accusation'}
        isLoading={loading === 'accusation'}
        onStart={() => onOpen('accusation')}
        onReset={() => onReset('accusation')}
      >
        The internet says you ran off with the escrow money. Question your colleagues, gather the evidence and clear your name.
      </StoryCard>
      <StoryCard
        cover="/games/cadet.jpg"
        title="MILITARY CADET SIM"
        subtitle="Tactical Training Academy"
        badge={military.rank}
        step={RANKS.indexOf(military.rank) + 1}
        startLabel="Enter Academy"
        autoFocus={played === 'military'}
        isLoading={loading === 'military'}
        onStart={() => onOpen('military')}
        onReset={() => onReset('military')}
      >
        Obstacle drills against the clock, tactical decisions under pressure, and a leadership ceremony worth polishing your boots for.
      </StoryCard>
    </div>
  );
}
