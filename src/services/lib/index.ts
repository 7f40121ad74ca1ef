/** Utilities that know nothing about the product. Import them from this file. */

export { AUDIO_NAME, IMAGE_NAME, VIDEO_NAME } from '#/shared/mediaNames.ts';
export { copyAndNotify, copyText } from './copyText.ts';
export { isDevelopmentHost } from './developmentHost.ts';
export { createEmitter } from './emitter.ts';
export { failureText, isSessionEnded, notifyFailure, SessionEnded } from './failureText.ts';
export { focusFromKeyboard, focusStep, focusText } from './focusText.ts';
export {
  formatAge,
  formatClockTime,
  formatCount,
  formatDate,
  formatDuration,
  formatHandle,
  formatNaira,
  formatTime,
  truncate,
} from './format.ts';
export { isVideoUrl } from './isVideoUrl.ts';
export { knownPicture } from './knownPicture.ts';
export { latestOnly, type StillLatest } from './latestOnly.ts';
export { notAvailable } from './notAvailable.ts';
export { notify, type ToastKind } from './notify.ts';
export { optimistic } from './optimistic.ts';
export { httpUrl, parseUrl } from './parseUrl.ts';
export {
  holdPlayback,
  isSoundOnly,
  mediaDuration,
  type PlayOutcome,
  pauseRequested,
  prepareInline,
  releaseSource,
  startPlayback,
} from './playback.ts';
export { onReducedMotionChange, prefersReducedMotion } from './reducedMotion.ts';
export { keepUrl, removeQueryKeys, replaceUrl } from './replaceUrl.ts';
export { revokeSoon } from './revokeSoon.ts';
export { downloadFile, readFile, type ShareChannel, type ShareContent, type ShareOutcome, shareVia } from './share.ts';
export { singleFlight } from './singleFlight.ts';
export { createStore, type Store, useStore } from './store.ts';
export { type Stored, storedJson, storedKeys, storedList, storedText } from './stored.ts';
export { textFilter } from './textFilter.ts';
export { timeoutSignal } from './timeoutSignal.ts';
export { usePoll } from './usePoll.ts';
export { useRequest } from './useRequest.ts';
export { useSignal, type WindowSignal, windowSignal } from './windowSignal.ts';
