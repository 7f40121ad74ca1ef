import { LOGO_URL } from '#/shared/logo.ts';
import type { SavedSound as SoundRecord } from '#/shared/wire/posts.ts';
import { keepPerAccount } from '../accountStorage.ts';
import { createStore, storedJson, useStore, windowSignal } from '../lib/index.ts';

/** A sound that the user saved from a reel. */
export type SavedSound = Pick<SoundRecord, 'id' | 'title' | 'artist' | 'coverUrl'> & Partial<SoundRecord>;

/** A sound as the reels screen shows it. */
export interface SoundToSave {
  id: string;
  title: string;
  artist?: string;
  artworkUrl?: string;
  coverUrl?: string;
  audioUrl?: string;
  videoUrl?: string;
  reelId?: string;
  allowSoundReuse?: boolean;
  originalCreator?: { id?: string; name?: string; username?: string };
}

const KEY = 'kelumi_saved_sounds_v2';
const stored = storedJson<unknown[]>(KEY, Array.isArray, []);

const isSound = (entry: unknown): entry is SavedSound => {
  const { id, title, artist, coverUrl } = Object(entry) as Partial<SavedSound>;
  return [id, title, artist, coverUrl].every((text) => typeof text === 'string');
};

const readStored = (): SavedSound[] => stored.read().filter(isSound);

const saved = createStore({ sounds: readStored() });

keepPerAccount([KEY], () => saved.set({ sounds: readStored() }));

/** Sent after a sound was saved or removed on the server. */
export const savedSoundsUpdated = windowSignal('kelumi:saved-sounds-updated');

function persist(sounds: SavedSound[]): void {
  stored.write(sounds);
  saved.set({ sounds });
}

if (typeof window !== 'undefined') {
  window.addEventListener('storage', ({ key }) => {
    if (key === KEY) saved.set({ sounds: readStored() });
  });
}

export const isSoundSaved = (id: string): boolean => saved.get().sounds.some((sound) => sound.id === id);

/** Returns whether the sound is now saved. New sounds go first. */
export function toggleSavedSound(sound: SoundToSave): boolean {
  const { sounds } = saved.get();
  if (isSoundSaved(sound.id)) {
    persist(sounds.filter(({ id }) => id !== sound.id));
    return false;
  }
  const { id, title, originalCreator: creator } = sound;
  const entry: SavedSound = {
    id,
    title,
    artist: creator?.name || sound.artist || 'Original Artist',
    duration: '—',
    coverUrl: sound.artworkUrl || sound.coverUrl || LOGO_URL,
    category: 'Sounds',
    audioUrl: sound.audioUrl || sound.videoUrl || undefined,
    videoUrl: sound.videoUrl || undefined,
    reelId: sound.reelId || undefined,
    allowSoundReuse: sound.allowSoundReuse === true,
    creatorId: creator?.id || undefined,
    creatorUsername: creator?.username || undefined,
  };
  persist([entry, ...sounds]);
  return true;
}

/** Replaces the list with the server's. */
export function replaceSavedSounds(sounds: unknown): void {
  persist(Array.isArray(sounds) ? sounds.filter((entry) => typeof Object(entry).id === 'string') : []);
}

export const useSavedSounds = (): SavedSound[] => useStore(saved, ({ sounds }) => sounds);
