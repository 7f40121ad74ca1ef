import { storedText, windowSignal } from '#/services/lib/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';

/** Playback state passed from a card's player to the viewer, and back when the viewer closes. */
export interface MediaHandoffState {
  /** Seconds. */
  currentTime: number;
  muted: boolean;
}

/** Keyed by resolved URL. */
export const feedMediaHandoffs = new Map<string, MediaHandoffState>();

export const getMediaHandoff = (src: string | undefined): MediaHandoffState | undefined => feedMediaHandoffs.get(resolveMediaUrl(src));

/** Sent before the viewer opens or closes: the players with this source save their state. */
export const handoffFeedMedia = windowSignal<{ src: string }>('kelumi:handoff-feed-media');
/** Sent when the viewer closes: the card's player continues from there. */
export const resumeFeedMedia = windowSignal<{ src: string }>('kelumi:resume-feed-media');

/** True while a video fills the screen in landscape; the shell then hides the bottom bar. */
export const expandedLightVideo = windowSignal<boolean>('kelumi:expanded-light-video');

const sound = storedText('kelumi_feed_sound_enabled');

/** Feed videos start muted until the user turns the sound on. */
export const isFeedSoundEnabled = (): boolean => sound.read() === 'true';
export const setFeedSoundEnabled = (on: boolean): void => void sound.write(String(on));
