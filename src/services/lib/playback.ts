/** React does not keep these as attributes, and phones look at them before the first `play()`. */
export function prepareInline(media: HTMLMediaElement, muted: boolean): void {
  media.muted = muted;
  media.defaultMuted = muted;
  media.setAttribute('playsinline', 'true');
  media.setAttribute('webkit-playsinline', 'true');
}

export type PlayOutcome = 'playing' | 'muted' | 'refused';

/** Starts, and where the browser refuses sound starts once more without it. */
export async function startPlayback(media: HTMLMediaElement): Promise<PlayOutcome> {
  try {
    await media.play();
    return 'playing';
  } catch (error) {
    // A pause or a new source came in between: nobody was refused.
    if (media.muted || (error instanceof DOMException && error.name === 'AbortError')) return 'refused';
  }
  prepareInline(media, true);
  return media.play().then(
    () => 'muted',
    () => 'refused',
  );
}

/** Lets go of everything that was loaded. The error event that may follow means nothing. */
export function releaseSource(media: HTMLMediaElement): void {
  media.pause();
  if (!media.hasAttribute('src')) return;
  media.removeAttribute('src');
  media.load();
}
