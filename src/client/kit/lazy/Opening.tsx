import { Component, type ReactNode, Suspense, useEffect, useState } from 'react';
import { notify } from '#/services/lib/index.ts';
import { Button } from '../controls/Button.tsx';
import { Spinner } from '../controls/Spinner.tsx';
import { LOAD_FAILURE, NotLoaded } from './onDemand.tsx';

interface OpeningProps {
  /** Nobody pressed anything for it, so nobody waits. */
  quiet?: boolean;
  /** For an overlay that stands on while it is closed: its next opening asks for a missing module again. */
  isOpen?: boolean;
  /** Closes the overlay when its module cannot be fetched, or takes too long for whoever waits. */
  onGiveUp(): void;
  /** Told when the module has come: an overlay that is open from its start would not slide in. */
  children(isHere: boolean): ReactNode;
}

/** Holds an overlay whose module comes with its first showing, and answers the press that opens it meanwhile. */
export class Opening extends Component<OpeningProps> {
  override state: { failure?: { error: unknown } } = {};

  static getDerivedStateFromError = (error: unknown) => ({ failure: { error } });

  override componentDidCatch(error: unknown) {
    if (!(error instanceof NotLoaded)) return;
    error.forget();
    this.props.onGiveUp();
    if (!this.props.quiet) notify(LOAD_FAILURE, 'error');
  }

  override componentDidUpdate({ isOpen: wasOpen }: OpeningProps) {
    if (this.state.failure && this.props.isOpen && !wasOpen) this.setState({ failure: undefined });
  }

  override render() {
    const { quiet, isOpen = true, onGiveUp, children } = this.props;
    const { failure } = this.state;
    if (failure?.error instanceof NotLoaded) return null;
    if (failure) throw failure.error;
    return (
      <Suspense fallback={!quiet && isOpen && <Waiting onCancel={onGiveUp} />}>
        <Arrival>{children}</Arrival>
      </Suspense>
    );
  }
}

function Arrival({ children }: Pick<OpeningProps, 'children'>) {
  const [isHere, setHere] = useState(false);
  useEffect(() => setHere(true), []);
  return children(isHere);
}

/** Fades in late: a quick module shows nothing of it. */
const Waiting = ({ onCancel }: { onCancel(): void }) => (
  <div className="fixed inset-0 z-40 grid place-content-center justify-items-center gap-6 bg-black/70 text-white transition-opacity delay-150 duration-200 starting:opacity-0">
    <Spinner size={28} label="Opening" />
    <Button onClick={() => onCancel()}>Cancel</Button>
  </div>
);
