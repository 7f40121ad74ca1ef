/*
 * Puts together the referral dashboard and owns the store that its cards and sections share.
 * Mounting creates the store and starts a load, and from then on the parts talk to each other only
 * through that store. While a load runs, the content stays mounted but invisible beneath a status
 * message. Errors from loads and actions end up in one banner, and focus is restored once an
 * action is over.
 */
import { CircleAlert } from 'lucide-react';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Button, cx, Spinner } from '#/client/kit/index.ts';
import { useIdentityKey } from '#/services/accountScope.ts';
import { useStore } from '#/services/lib/index.ts';
import { createGrowth, type Growth } from './growth.ts';
import { BalanceStrip, Introduction, TopBar } from './Introduction.tsx';
import { loadGrowthDashboard } from './loadGrowthDashboard.ts';
import { ProgrammeCard } from './ProgrammeCard.tsx';
import { ProgressCard } from './ProgressCard.tsx';
import { Sections } from './sections/Sections.tsx';

/** Sticks to the edge of the viewport, because the button of a failed action can be anywhere on the page. */
function ErrorBanner({ growth }: { growth: Growth }) {
  // A failed load leaves the same text in both fields, and only then is "Try again" offered, since
  // an action's error can't be cured by loading. Both are empty at first and so equal, but the
  // check below returns before that matters.
  const { error, isRetryable } = useStore(growth, ({ error, loadError }) => ({ error, isRetryable: error === loadError }));
  if (!error) return null;
  return (
    <div
      role="alert"
      className="floating sticky top-[calc(env(safe-area-inset-top)+4.75rem)] bottom-[calc(env(safe-area-inset-bottom)+4.375rem+var(--bottom-stack,0px))] z-10 flex items-center gap-2 rounded-media py-2 pr-1 pl-3.5 text-sm font-semibold text-white"
    >
      <CircleAlert aria-hidden size={20} className="shrink-0 text-red-soft" />
      <span className="min-w-0 flex-1">{error}</span>
      {isRetryable && (
        <Button variant="quiet" size="small" onClick={() => loadGrowthDashboard(growth)}>
          Try again
        </Button>
      )}
      <Button variant="quiet" size="small" onClick={() => growth.set({ error: '' })}>
        Dismiss
      </Button>
    </div>
  );
}

/** Keeps the keyboard user's place through an action, which disables its button and may hide or remove it. */
function useFocusAfterAction(isBusy: boolean): void {
  // Holds the nearest focusable container and then the focused element itself, in the order in
  // which they are tried later.
  const places = useRef<(HTMLElement | null | undefined)[]>([]);
  useLayoutEffect(() => {
    const focused = document.activeElement as HTMLElement | null;
    // If focus has dropped to the body, tries both places in turn. An element that is gone or
    // disabled ignores the call, so the container keeps the focus; otherwise the element takes it
    // back. Focus that the user has moved elsewhere is left alone.
    if (isBusy) places.current = [focused?.closest<HTMLElement>('[tabindex="-1"]'), focused];
    else if (focused === document.body) for (const place of places.current) place?.focus({ preventScroll: true });
  }, [isBusy]);
}

function Dashboard() {
  // Passed uncalled, so that later renders keep the store of the first one.
  const [growth] = useState(createGrowth);
  const { isLoading, isBusy } = useStore(growth, ({ isLoading, isBusy }) => ({ isLoading, isBusy }));
  useFocusAfterAction(isBusy);
  useEffect(() => {
    loadGrowthDashboard(growth);
  }, [growth]);
  return (
    <>
      {isLoading && (
        <p role="status" className="pointer-events-none fixed inset-0 flex items-center justify-center gap-3 font-semibold text-muted">
          <Spinner />
          Loading growth dashboard…
        </p>
      )}
      {/* Only hidden, so that a reload keeps the scroll position. */}
      <div className={cx('flex flex-col gap-3 px-4 pb-8', isLoading && 'invisible')}>
        <TopBar growth={growth} />
        <Introduction />
        <BalanceStrip growth={growth} />
        <ProgrammeCard growth={growth} />
        <ProgressCard growth={growth} />
        <ErrorBanner growth={growth} />
        <Sections growth={growth} />
      </div>
    </>
  );
}

export default function GrowthDashboard() {
  // Another account starts afresh.
  return <Dashboard key={useIdentityKey()} />;
}
