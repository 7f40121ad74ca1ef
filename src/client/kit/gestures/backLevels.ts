import { keepUrl, replaceUrl } from '#/services/lib/index.ts';

/** Something that Back closes. */
interface BackLevel {
  /** How many presses it takes to close it. Each gets a history entry. */
  presses: number;
  onBack(): void;
}

/** Browsers keep about 50 entries and ignore a traversal to older ones. With more levels, each press uses the top entry again. */
const MAX_DEPTH = 40;

/** By id, the topmost last. */
const levels = new Map<string, BackLevel>();

/** The number of this app's entries below the current one. Kept in the entry, because a reload closes the levels but leaves the entries. */
const readDepth = (): number => globalThis.window?.history?.state?.depth ?? 0;
let depth = readDepth();
/** Where a traversal in flight leads. */
let target: number | undefined;
/** How many entries the user has just gone back. */
let ahead = 0;
let isSettling = false;
/** The page is being reloaded or replaced, which going back would cancel. The user's next action shows that it stays after all. */
let isLeaving = false;

function travel(distance: number): void {
  target = depth + distance;
  window.history.go(distance);
}

/** Gives the history one entry for each press. */
function settle(): void {
  isSettling = false;
  if (target !== undefined) return;
  let wanted = 0;
  for (const { presses } of levels.values()) wanted += presses;
  let missing = Math.min(wanted, MAX_DEPTH) - depth;
  if (missing < 0 && isLeaving) return;
  if (missing < 0) travel(missing);
  // The level has ignored Back or opened another one. Browsers skip entries that were added without a click, so use the one just left.
  else if (missing > 0 && ahead > 0) travel(Math.min(missing, ahead));
  else for (; missing > 0; missing -= 1) window.history.pushState({ depth: ++depth }, '');
  ahead = 0;
}

/** Waits for React's effects, so that a level that opens as another closes takes over its entry. */
function settleSoon(): void {
  if (!isSettling) setTimeout(settle);
  isSettling = true;
}

/** Keeps the place of a level that is already open. */
export function openLevel(id: string, level: BackLevel): void {
  levels.set(id, level);
  settleSoon();
}

export function closeLevel(id: string): void {
  if (levels.delete(id)) settleSoon();
}

if (globalThis.window?.history) {
  // With it, the UI library's drawers would keep Android's Back button from reaching the history.
  Reflect.deleteProperty(window, 'CloseWatcher');
  for (const type of ['beforeunload', 'pointerdown', 'keydown', 'popstate']) {
    const note = () => {
      isLeaving = type === 'beforeunload';
    };
    window.addEventListener(type, note, { capture: true });
  }
  window.addEventListener('popstate', () => {
    const before = depth;
    depth = readDepth();
    const isOwn = depth === target;
    target = undefined;
    keepUrl();
    if (!isOwn && depth < before) {
      ahead = before - depth;
      [...levels.values()].findLast(({ presses }) => presses > 0)?.onBack();
    }
    settleSoon();
  });
  // The entries below a reloaded one may still have query keys that were removed before the reload.
  if (depth > 0) replaceUrl(window.location.href);
  settleSoon();
}
