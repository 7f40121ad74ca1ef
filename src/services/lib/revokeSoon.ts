const DELAY_MS = 5000;

/** Revokes an object URL. Waits a little, because a video that was just rendered with it would report a missing file. */
export const revokeSoon = (url: string): void => void setTimeout(() => URL.revokeObjectURL(url), DELAY_MS);
