import { useEffect, useEffectEvent } from 'react';
import { cx, LazyBoundary, loadFailure, useBackGesture } from '#/client/kit/index.ts';
import { holdPlayback, useStore } from '#/services/lib/index.ts';
import { navigation } from '#/services/state/navigation.ts';
import { clearSearchText, closeSearch, search } from '#/services/state/search.ts';
import { SearchPanel } from '../lazyScreens.ts';

/** What the arrow keys step through: the field, the people and the recent searches. */
const STOPS = '[data-search-stop], [data-search-stops] button:not([tabindex])';
const STEPS: Partial<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** The field opens the panel on focus, so it must lose focus to be able to open it again. The next Tab continues from there. */
function closePanel(): void {
  const field = document.querySelector<HTMLElement>(STOPS);
  field?.focus();
  field?.blur();
  closeSearch();
}

function handleKey(event: KeyboardEvent): void {
  const { key, target } = event;
  if (key === 'Escape') closePanel();
  const step = STEPS[key];
  if (!step || !(target instanceof HTMLElement)) return;
  event.preventDefault();
  const stops = [...document.querySelectorAll<HTMLElement>(STOPS)];
  stops[stops.indexOf(target) + step]?.focus();
}

function closeIfOutside({ target }: FocusEvent): void {
  if (target instanceof Element && !target.closest('[data-search-area]')) closeSearch();
}

/** The panel under the header's search field. While the text filters Home, the panel pushes the matching posts down instead of covering them. */
export function SearchOverlay() {
  const { isOpen, text } = useStore(search, ({ isOpen, text }) => ({ isOpen, text }));
  const isHome = useStore(navigation, ({ tab }) => tab === 'home');
  const filter = isHome ? text : '';
  useBackGesture(Number(isOpen) + Number(filter !== '') || false, isOpen ? closePanel : clearSearchText);
  useEffect(() => {
    if (!isOpen) return;
    window.addEventListener('keydown', handleKey);
    window.addEventListener('focusin', closeIfOutside);
    return () => {
      window.removeEventListener('keydown', handleKey);
      window.removeEventListener('focusin', closeIfOutside);
    };
  }, [isOpen]);
  const coversPage = isOpen && !filter;
  useEffect(() => (coversPage ? holdPlayback() : undefined), [coversPage]);
  const showMatches = useEffectEvent(() => isHome && window.scrollTo({ top: 0, behavior: 'instant' }));
  useEffect(() => {
    if (text) showMatches();
  }, [text]);
  if (!isOpen) return null;
  return (
    <div data-search-area className="contents">
      <button
        type="button"
        aria-hidden
        tabIndex={-1}
        onClick={closeSearch}
        className={cx('fixed inset-0 z-28 cursor-default transition-colors duration-200', !filter && 'bg-black/55')}
      />
      <div
        className={cx(
          'top-0 z-28 mx-auto max-w-column bg-ground pt-[calc(env(safe-area-inset-top)+3.75rem)]',
          // The negative margin takes back the room that the tab leaves for the header.
          filter ? 'sticky -mb-[calc(env(safe-area-inset-top)+3.75rem)]' : 'fixed inset-x-0 rounded-b-sheet',
          'border-b border-hairline',
        )}
      >
        <div
          className={cx(
            'overflow-y-auto overscroll-contain px-4 pt-3',
            filter ? 'max-h-[40dvh] pb-3' : 'max-h-[calc(100dvh-env(safe-area-inset-top)-env(safe-area-inset-bottom)-7.75rem)] pb-6',
          )}
        >
          <LazyBoundary fallback={<div role="status" aria-label="Loading search" className="h-19" />} errorFallback={loadFailure}>
            <SearchPanel />
          </LazyBoundary>
        </div>
      </div>
    </div>
  );
}
