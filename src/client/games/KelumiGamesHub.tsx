import { useState } from 'react';
import { useCurrentUserId } from '#/services/accountScope.ts';
import { notify } from '#/services/lib/index.ts';
import { GAMES, type GameId } from './hub/games.ts';
import { HubScreen } from './hub/HubScreen.tsx';
import { GameSaveStore, type StoryGame } from './save/GameSaveStore.ts';

const RESET_NAMES = { accusation: 'Accusation', military: 'Military' };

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

  const open = async (id: GameId) => {
    // A second game would replace the first one a moment after it opened.
    if (loading) return;
    setLoading(id);
    await GAMES[id].whenLoaded(() => {
      setGame(id);
      setPlayed(id);
    });
    setLoading(null);
  };
  const reset = (story: StoryGame) => {
    setRecord(GameSaveStore.resetGame(story, userId));
    notify(`${RESET_NAMES[story]} progress reset to Chapter 1.`, 'gold');
  };
  const closeStory = () => {
    setRecord(GameSaveStore.load(userId));
    setGame(null);
  };

  if (game === 'lagos_extraction') return <GAMES.lagos_extraction isOpen onClose={() => setGame(null)} />;
  if (game === 'accusation') return <GAMES.accusation onBackToHub={closeStory} />;
  if (game === 'military') return <GAMES.military onBackToHub={closeStory} />;
  return <HubScreen record={record} played={played} loading={loading} onOpen={open} onReset={reset} />;
}
