import { storedText, windowSignal } from '#/services/lib/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';

/** Where a clip stood when the card gave it to the viewer, or the viewer gave it back. */
export interface MediaHandoffState {
  /** Seconds. */
  currentTime: number;
  muted: boolean;
  wasPlaying: boolean;
}

/** By resolved address. Only a player that holds the source may write here: a repost shows the same clip twice. */
export const feedMediaHandoffs = new Map<string, MediaHandoffState>();

export const getMediaHandoff = (src: string | undefined): MediaHandoffState | undefined => feedMediaHandoffs.get(resolveMediaUrl(src));

/** The card is about to open the viewer: the player of this source leaves its state behind and pauses. */
export const handoffFeedMedia = windowSignal<{ src: string }>('kelumi:handoff-feed-media');
/** The viewer has closed: the player of this source goes on where it stood. */
export const resumeFeedMedia = windowSignal<{ src: string }>('kelumi:resume-feed-media');
/** The given clip is about to play; every other one pauses. */
export const pauseOtherFeedMedia = windowSignal<HTMLVideoElement>('kelumi:pause-other-feed-media');
/** Stands on the page while a viewer is open. Every clip asks for it as it comes by, so it has to be found at once. */
export const VIEWER_ID = 'feed-post-viewer';

/** A clip lies across the whole screen, and the bottom bar gives way. */
export const expandedLightVideo = windowSignal<boolean>('kelumi:expanded-light-video');

const sound = storedText('kelumi_feed_sound_enabled');

/** Feed clips start without sound until somebody has asked for it. */
export const isFeedSoundEnabled = (): boolean => sound.read() === 'true';
export const setFeedSoundEnabled = (on: boolean): void => void sound.write(String(on));
