import { CircleAlert, RotateCw } from 'lucide-react';
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { Button, Disclosure, EmptyState } from '#/client/kit/index.ts';
import { storedText } from '#/services/lib/index.ts';
import { reloadClean } from './recovery.ts';

interface BoundaryProps {
  children: ReactNode;
  /** Says what broke, in the console and in the note that stays on the device. */
  title: string;
  noteKey: string;
  details(error: unknown, componentStack: string): Record<string, unknown>;
  fallback(error: unknown, retry: () => void): ReactNode;
  /** With every change of it the children are tried again. */
  attempt?: unknown;
}

/** Draws something else in place of what throws. */
class Boundary extends Component<BoundaryProps, { caught: { error: unknown } | null }> {
  override state: { caught: { error: unknown } | null } = { caught: null };

  static getDerivedStateFromError(error: unknown) {
    return { caught: { error } };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    const { title, noteKey, details } = this.props;
    const note = details(error, componentStack ?? '');
    console.error(title, ...('itemId' in note ? [note.itemId] : []), error, componentStack);
    storedText(noteKey).write(JSON.stringify({ message: messageOf(error), stack: stackOf(error), ...note, at: Date.now() }));
  }

  override componentDidUpdate({ attempt }: BoundaryProps) {
    if (this.state.caught && attempt !== this.props.attempt) this.setState({ caught: null });
  }

  override render() {
    const { caught } = this.state;
    return caught ? this.props.fallback(caught.error, () => this.setState({ caught: null })) : this.props.children;
  }
}

const messageOf = (error: unknown): string => (error instanceof Error && error.message) || String(error);
const stackOf = (error: unknown): string => (error instanceof Error && error.stack) || '';
const nameOf = (error: unknown): string => (error instanceof Error && error.name) || 'Error';

const LONGEST_STACK = 2500;

function diagnosis(error: unknown): string {
  const stack = stackOf(error).slice(0, LONGEST_STACK);
  return `${nameOf(error)}: ${messageOf(error)}${stack && `\n\n${stack}`}`;
}

/** Around the whole app. The only way on is a fresh start. */
export function RootErrorBoundary({ children }: { children: ReactNode }) {
  return (
    <Boundary
      title="[KELUMI] Root Error Boundary caught runtime exception:"
      noteKey="kelumi_root_error_diagnostic"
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
              <pre className="max-h-60 overflow-auto text-xs whitespace-pre-wrap text-muted">{diagnosis(error)}</pre>
            </Disclosure>
          </div>
        </main>
      )}
    >
      {children}
    </Boundary>
  );
}

/** Around one entry of the Home feed, so that the rest of it stays. */
export function FeedItemBoundary({ itemId, children }: { itemId: string; children: ReactNode }) {
  return (
    <Boundary
      title="[KELUMI] Feed item crashed"
      noteKey="kelumi_last_feed_item_error"
      details={() => ({ itemId })}
      fallback={() => (
        <div className="mx-4 my-3 flex items-center gap-3 rounded-media bg-card p-4 ring-1 ring-hairline">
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

/** Around the list of the Home feed. */
export function FeedListBoundary({ onReset, children }: { onReset(): void; children: ReactNode }) {
  return (
    <Boundary
      title="[KELUMI] Home feed list crashed"
      noteKey="kelumi_last_feed_list_error"
      details={(_error, componentStack) => ({ componentStack })}
      fallback={(_error, retry) => (
        <EmptyState
          title="Feed recovered"
          icon={RotateCw}
          action={
            <Button
              variant="accent"
              onClick={() => {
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

/** Around the sign-up sheet: without it the app still works. The next opening tries again. */
export function OnboardingBoundary({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  return (
    <Boundary
      attempt={isOpen}
      title="[KELUMI] Wumble onboarding crashed"
      noteKey="kelumi_last_wumble_error"
      details={(_error, componentStack) => ({ componentStack })}
      fallback={() => null}
    >
      {children}
    </Boundary>
  );
}
