import { storedText, windowSignal } from '#/services/lib/index.ts';
import { resolveMediaUrl } from '#/services/videoSource.ts';

/** Playback state passed from a card's player to the viewer, and restored when the viewer closes. */
export interface MediaHandoffState {
  /** Seconds. */
  currentTime: number;
  muted: boolean;
  wasPlaying: boolean;
}

/** Keyed by resolved URL. A repost shows the same video twice, so only the active player may write an entry. */
export const feedMediaHandoffs = new Map<string, MediaHandoffState>();

export const getMediaHandoff = (src: string | undefined): MediaHandoffState | undefined => feedMediaHandoffs.get(resolveMediaUrl(src));

/** Sent before the viewer opens: the player with this source saves its state and pauses. */
export const handoffFeedMedia = windowSignal<{ src: string }>('kelumi:handoff-feed-media');
/** Sent when the viewer closes: the player with this source restores its state. */
export const resumeFeedMedia = windowSignal<{ src: string }>('kelumi:resume-feed-media');
/** Sent with the video that is about to play; all other players pause. */
export const pauseOtherFeedMedia = windowSignal<HTMLVideoElement>('kelumi:pause-other-feed-media');
/** Element id of an open viewer. Players check for it on every visibility change, so the lookup must be cheap. */
export const VIEWER_ID = 'feed-post-viewer';

/** True while a video fills the screen in landscape; the shell then hides the bottom bar. */
export const expandedLightVideo = windowSignal<boolean>('kelumi:expanded-light-video');

const sound = storedText('kelumi_feed_sound_enabled');

/** Feed videos start muted until the user turns the sound on. */
export const isFeedSoundEnabled = (): boolean => sound.read() === 'true';
export const setFeedSoundEnabled = (on: boolean): void => void sound.write(String(on));
