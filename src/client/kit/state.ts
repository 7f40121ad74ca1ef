/** The kit's state blocks without its controls, for services and stores. */

export { failureText } from './helpers/failureText.ts';
export { formatAge } from './helpers/format.ts';
export { downloadFile } from './helpers/share.ts';
export { notify } from './notices/notify.ts';
export { latestOnly, type StillLatest } from './state/latestOnly.ts';
export { optimistic } from './state/optimistic.ts';
export { createStore, type Store, useStore } from './state/store.ts';
export { type Stored, storedJson, storedText } from './state/stored.ts';
export { usePoll } from './state/usePoll.ts';
export { useSignal, type WindowSignal, windowSignal } from './state/windowSignal.ts';
