/*
 * Catches render errors at four levels: the whole app, the feed list, a single feed item and the
 * sign-up sheet. All four go through Boundary, which logs the error, stores a JSON record under
 * the given key and shows the given fallback. They differ in what they record and in how the user
 * gets out: by a clean reload, a retry, a changed key or not at all.
 */
import { CircleAlert, RotateCw } from 'lucide-react';
import type { ErrorInfo, ReactNode } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { Button, Disclosure, EmptyState } from '#/client/kit/index.ts';
import { storedText } from '#/services/lib/index.ts';
import { reloadClean } from './recovery.ts';

interface BoundaryProps {
  children: ReactNode;
  /** The prefix of the console message. */
  title: string;
  /**
   * One record per key: a later crash writes over the earlier one.
   */
  storageKey: string;
  /**
   * Extra fields for the stored record. An itemId among them is also printed to the console.
   */
  details(error: unknown, componentStack: string): Record<string, unknown>;
  /**
   * Calling retry clears the error and renders the children again; a fallback may ignore it.
   */
  fallback(error: unknown, retry: () => void): ReactNode;
  /** The children are rendered again whenever this changes. */
  resetKey?: unknown;
}

/** An error boundary that logs the error and stores a diagnostic record. */
function Boundary({ children, title, storageKey, details, fallback, resetKey }: BoundaryProps) {
  const saveDiagnostic = (error: unknown, { componentStack }: ErrorInfo) => {
    // React may give no component stack, and the details callbacks expect a string.
    const record = details(error, componentStack ?? '');
    console.error(title, ...('itemId' in record ? [record.itemId] : []), error, componentStack);
    // The details are spread after message and stack, so a field of the same name would replace
    // them, while the time at the end cannot be replaced.
    storedText(storageKey).write(JSON.stringify({ message: messageOf(error), stack: stackOf(error), ...record, at: Date.now() }));
  };
  // The reset key matters only after a crash. A wrapper that passes none gives [undefined] each
  // time, which never counts as a change.
  return (
    <ErrorBoundary
      onError={saveDiagnostic}
      fallbackRender={({ error, resetErrorBoundary }) => fallback(error, resetErrorBoundary)}
      resetKeys={[resetKey]}
    >
      {children}
    </ErrorBoundary>
  );
}

/**
 * Anything can be thrown, so these three accept non-errors. A thrown string 'boom' gives the
 * message 'boom', an empty stack and the name 'Error'; an Error with an empty message falls back
 * to its string form.
 */
const messageOf = (error: unknown): string => (error instanceof Error && error.message) || String(error);
const stackOf = (error: unknown): string => (error instanceof Error && error.stack) || '';
const nameOf = (error: unknown): string => (error instanceof Error && error.name) || 'Error';

/**
 * Counted in characters. It limits only the text on screen; the stored record keeps the full
 * stack.
 */
const MAX_STACK_LENGTH = 2500;

/**
 * An empty stack adds no blank lines: a thrown 'boom' gives just "Error: boom".
 */
function formatDiagnostic(error: unknown): string {
  const stack = stackOf(error).slice(0, MAX_STACK_LENGTH);
  return `${nameOf(error)}: ${messageOf(error)}${stack && `\n\n${stack}`}`;
}

/** Wraps the whole app. The only way to recover is a reload. */
export function RootErrorBoundary({ children }: { children: ReactNode }) {
  // The fallback takes no retry, since its button calls reloadClean. The page address goes into
  // the record because that reload changes it.
  return (
    <Boundary
      title="[KELUMI] Root Error Boundary caught runtime exception:"
      storageKey="kelumi_root_error_diagnostic"
      details={(error, componentStack) => ({ name: nameOf(error), componentStack, url: window.location.href })}
      fallback={(error) => (
        <main className="glow grid min-h-dvh place-content-center justify-items-center gap-3 bg-ground px-6 text-center">
          <span aria-hidden className="accent mb-2 grid size-16 place-items-center rounded-full text-3xl font-extrabold">
            !
          </span>
          <h1 className="text-2xl font-extrabold text-white">Kelumi App Recovered</h1>
          <p className="max-w-80 text-soft">A temporary display issue occurred. Tap below to reload your feed smoothly.</p>
          <Button variant="accent" onClick={reloadClean} className="mt-4">
            Reload Profile & Feed
          </Button>
          <div className="mt-4 w-full max-w-90 text-left">
            <Disclosure title="Technical diagnostic">
              <pre className="max-h-60 overflow-auto text-xs whitespace-pre-wrap text-muted">{formatDiagnostic(error)}</pre>
            </Disclosure>
          </div>
        </main>
      )}
    >
      {children}
    </Boundary>
  );
}

/** Wraps one Home feed item, so that a crash does not affect the others. */
export function FeedItemBoundary({ itemId, children }: { itemId: string; children: ReactNode }) {
  // The fallback offers no retry, so the notice stays until this boundary is mounted anew.
  return (
    <Boundary
      title="[KELUMI] Feed item crashed"
      storageKey="kelumi_last_feed_item_error"
      details={() => ({ itemId })}
      fallback={() => (
        <div className="surface mx-4 my-3 flex items-center gap-3 p-4">
          <CircleAlert aria-hidden size={22} className="shrink-0 text-amber" />
          <p className="text-sm text-muted">
            <strong className="block text-base font-bold text-white">This post could not be displayed.</strong>
            The rest of your feed is still available.
          </p>
        </div>
      )}
    >
      {children}
    </Boundary>
  );
}

/** Wraps the Home feed list. */
export function FeedListBoundary({ onReset, children }: { onReset(): void; children: ReactNode }) {
  // Unlike the root, the list can recover without a page load.
  return (
    <Boundary
      title="[KELUMI] Home feed list crashed"
      storageKey="kelumi_last_feed_list_error"
      details={(_error, componentStack) => ({ componentStack })}
      fallback={(_error, retry) => (
        <EmptyState
          title="Feed recovered"
          icon={RotateCw}
          action={
            <Button
              variant="accent"
              onClick={() => {
                // Clears the crash, then tells the owner. Both happen in one click, so React
                // batches their state updates.
                retry();
                onReset();
              }}
            >
              Reload Feed
            </Button>
          }
        >
          A feed item caused a temporary display problem. Your account is safe.
        </EmptyState>
      )}
    >
      {children}
    </Boundary>
  );
}

/** Wraps the sign-up sheet. After a crash it renders nothing, and the next opening retries. */
export function OnboardingBoundary({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  // The key changes on closing as well, so the children are first tried again with the sheet
  // closed. If they crash then too, opening it changes the key once more.
  return (
    <Boundary
      resetKey={isOpen}
      title="[KELUMI] Wumble onboarding crashed"
      storageKey="kelumi_last_wumble_error"
      details={(_error, componentStack) => ({ componentStack })}
      fallback={() => null}
    >
      {children}
    </Boundary>
  );
}
