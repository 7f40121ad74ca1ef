import { useState } from 'react';
import { onAccountChange, useCurrentUserId } from '#/services/accountScope.ts';
import { createStore, notify, useStore } from '#/services/lib/index.ts';
import { GAMES, type GameId, STORY_GAMES, type StoryId, type StoryStates } from './games.ts';
import { HubScreen } from './hub/HubScreen.tsx';
import { GameSaveStore, openProgress } from './save/GameSaveStore.ts';

/** What the last reset or "Undo" of each story replaced. Kept until the page closes. */
const erasedProgress = createStore<Partial<StoryStates>>({});
onAccountChange(erasedProgress.reset);

/** Undefined if the story has only been looked at. */
function madeProgress<Id extends StoryId>(story: Id, userId: string): StoryStates[Id] | undefined {
  const { defaults, notProgress = [] } = STORY_GAMES[story];
  const saved: StoryStates[Id] = GameSaveStore.load(userId)[story];
  const unchanged = Object.fromEntries(notProgress.map((name) => [name, defaults[name]]));
  return JSON.stringify({ ...saved, ...unchanged }) === JSON.stringify(defaults) ? undefined : saved;
}

/** Empty until the user is known: progress made before would be saved as a guest's. */
export default function KelumiGamesHub() {
  const userId = useCurrentUserId();
  return userId && <GamesHub key={userId} userId={userId} />;
}

function GamesHub({ userId }: { userId: string }) {
  const [game, setGame] = useState<GameId | null>(null);
  const [played, setPlayed] = useState<GameId | null>(null);
  const [loading, setLoading] = useState<GameId | null>(null);
  const [record, setRecord] = useState(() => GameSaveStore.load(userId));
  const erased = useStore(erasedProgress, (stories) => stories);

  const open = async (id: GameId) => {
    // A second game would replace the first one a moment after it opened.
    if (loading) return;
    setLoading(id);
    await GAMES[id].Screen.whenLoaded(() => {
      setGame(id);
      setPlayed(id);
    });
    setLoading(null);
  };
  const reset = (story: StoryId) => {
    // After a second tap, "Undo" must still bring back what the first one erased.
    erasedProgress.set({ [story]: madeProgress(story, userId) ?? erased[story] });
    setRecord(GameSaveStore.resetGame(story, userId));
    const { name, beginning } = STORY_GAMES[story];
    notify(`${name} progress reset to ${beginning}.`, 'gold');
  };
  const undoReset = (story: StoryId) => {
    // The story may have been played on since the reset, and a second "Undo" brings that back.
    const newer = madeProgress(story, userId);
    GameSaveStore.saveGame(story, { ...record, ...erased }[story], userId);
    erasedProgress.set({ [story]: newer });
    setRecord(GameSaveStore.load(userId));
    notify(`${STORY_GAMES[story].name} progress restored.`);
  };
  const closeStory = () => {
    setRecord(GameSaveStore.load(userId));
    setGame(null);
  };

  if (game === 'lagos_extraction') return <GAMES.lagos_extraction.Screen isOpen onClose={() => setGame(null)} />;
  if (game) return <Story id={game} userId={userId} onBackToHub={closeStory} />;
  return (
    <HubScreen record={record} played={played} loading={loading} onOpen={open} onReset={reset} erased={erased} onUndoReset={undoReset} />
  );
}

function Story<Id extends StoryId>({ id, userId, onBackToHub }: { id: Id; userId: string; onBackToHub(): void }) {
  const [progress] = useState(() => openProgress(id, userId));
  const { Screen } = STORY_GAMES[id];
  return <Screen progress={progress} onBackToHub={onBackToHub} />;
}
