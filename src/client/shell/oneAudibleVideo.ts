import { pauseRequested } from '#/services/lib/index.ts';

function silence(video: HTMLVideoElement): void {
  video.defaultMuted = true;
  video.muted = true;
  video.pause();
}

/** A camera preview, or a silent video in the same reel as the audible one, such as the original under a reaction. */
const isCompanion = (video: HTMLVideoElement, audible: HTMLVideoElement): boolean =>
  video.muted && (video.srcObject !== null || video.closest('.reel-item-container')?.contains(audible) === true);

/** When a video starts playing with sound, mutes and pauses all others. */
export function keepOneVideoAudible(): void {
  const onSound = ({ target }: Event) => {
    if (!(target instanceof HTMLVideoElement) || target.muted || target.paused) return;
    for (const video of document.querySelectorAll('video')) {
      if (video !== target && !(video.muted && video.paused) && !isCompanion(video, target)) silence(video);
    }
  };
  document.addEventListener('play', onSound, true);
  document.addEventListener('volumechange', onSound, true);
}

export function pauseAllMedia(): void {
  pauseRequested.send();
  document.querySelectorAll<HTMLVideoElement>('.reel-item-container video').forEach(silence);
}
