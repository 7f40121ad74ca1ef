/*
 * Lists sounds that can be played in place or used to start a new video. SavedSounds loads its
 * list into the shared store and renders from there, while OriginalSounds is handed a finished
 * list; both pass it to SoundList. Which sound is selected is kept in the preview object that the
 * parent owns, and SoundList itself only remembers the sound the camera was opened with.
 */
import { Music, Pause, Play, Video } from 'lucide-react';
import { useState } from 'react';
import { Button, cx, EmptyState, MediaThumb } from '#/client/kit/index.ts';
import { whileCurrent } from '#/services/accountScope.ts';
import { knownPicture, notify, useRequest, useSignal } from '#/services/lib/index.ts';
import { getSavedSounds } from '#/services/postService.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { replaceSavedSounds, type SavedSound, savedSoundsUpdated, useSavedSounds } from '#/services/state/savedSoundsStore.ts';
import { Camera } from '../page/Camera.tsx';
import type { AudioPreview } from '../useAudioPreview.ts';
import { LoadFailed, Loading } from './listStates.tsx';

export function SavedSounds({ preview }: { preview: AudioPreview }) {
  const sounds = useSavedSounds();
  // The response goes through whileCurrent and then into the store. The list below reads the store
  // and not the result of the request, so other changes to the store show up here too.
  const load = () => whileCurrent(getSavedSounds()).then(replaceSavedSounds);
  const { isLoading, error, reload } = useRequest('saved sounds', load, '[KELUMI] Could not load saved sounds');
  useSignal(savedSoundsUpdated, reload);
  if (isLoading) return <Loading>Loading saved sounds…</Loading>;
  // Loading and failure are checked before the sounds, so a failed request shows the retry even if
  // the store already holds some.
  if (error) return <LoadFailed title="Could not load saved sounds." onRetry={reload} />;
  if (sounds.length > 0) return <SoundList title="Saved Sounds" sounds={sounds} preview={preview} />;
  return (
    <EmptyState icon={Music} title="No saved sounds yet">
      Sounds you save from videos and Reels will appear here.
    </EmptyState>
  );
}

export function OriginalSounds({ sounds, preview }: { sounds: SavedSound[]; preview: AudioPreview }) {
  if (sounds.length > 0) return <SoundList title="Original Sounds" sounds={sounds} preview={preview} />;
  return (
    <EmptyState icon={Music} title="No original sounds yet">
      This creator has not published any video sounds yet.
    </EmptyState>
  );
}

/**
 * Pressing a row toggles its preview, and only the selected row has the button for creating a
 * video.
 */
function SoundList({ title, sounds, preview }: { title: string; sounds: SavedSound[]; preview: AudioPreview }) {
  const [cameraSound, setCameraSound] = useState<SavedSound>();
  const playSoundPreview = ({ id, audioUrl, videoUrl }: SavedSound) => {
    // The audio file is preferred, and the video serves as the source when audioUrl is empty or
    // missing. With neither, the user gets an error toast and the selection stays as it is.
    const url = audioUrl || videoUrl;
    if (url) preview.toggle(id, url);
    else notify('This saved sound has no playable audio source.', 'error');
  };
  // The button that calls this is enabled only if allowSoundReuse is exactly true, so a missing
  // value counts as not allowed.
  const createWithSound = (sound: SavedSound) => {
    // Comes first, so that a refused account check leaves the preview playing and the camera
    // closed.
    if (!requireAccount('Sign in to create with this sound.')) return;
    // Stopped before the camera opens, so the preview does not play on behind it. This also has to
    // be explicit because the preview outlives this list.
    preview.stop();
    setCameraSound(sound);
    notify(`Creating video with sound: "${sound.title}"`);
  };
  return (
    <section className="px-3 pt-4">
      <h2 className="px-2 pb-2 font-extrabold text-white">{title}</h2>
      <ul>
        {sounds.map((sound) => {
          // The pause mark, the highlight and aria-pressed all follow this one comparison, so they
          // cannot disagree.
          const isSelected = sound.id === preview.selectedId;
          const Mark = isSelected ? Pause : Play;
          return (
            <li key={sound.id} className={cx('rounded-media p-2 transition-colors', isSelected && 'bg-card')}>
              <button
                type="button"
                aria-pressed={isSelected}
                onClick={() => playSoundPreview(sound)}
                className="flex w-full items-center gap-3 rounded-card text-left"
              >
                <span className="relative shrink-0">
                  <MediaThumb src={knownPicture(sound.coverUrl) ?? ''} kind="image" className="size-14 rounded-card" />
                  <span className="absolute inset-0 grid place-items-center rounded-card bg-black/35">
                    <Mark aria-hidden size={20} className="fill-white text-white" />
                  </span>
                </span>
                <span className="min-w-0 flex-1">
                  <span dir="auto" className={cx('block truncate text-left font-bold', isSelected ? 'text-amber' : 'text-white')}>
                    {sound.title}
                  </span>
                  <span className="block truncate text-left text-sm text-muted">{sound.artist}</span>
                </span>
                <span className="pr-2 text-sm text-muted tabular-nums">{sound.duration}</span>
              </button>
              {isSelected && (
                <Button
                  variant="accent"
                  icon={Video}
                  fullWidth
                  disabled={sound.allowSoundReuse !== true}
                  onClick={() => createWithSound(sound)}
                  className="mt-3"
                >
                  {sound.allowSoundReuse === true ? 'Create with this sound' : 'Creator has disabled reuse'}
                </Button>
              )}
            </li>
          );
        })}
      </ul>
      {cameraSound && <Camera initialSound={cameraSound} onClose={() => setCameraSound(undefined)} />}
    </section>
  );
}
