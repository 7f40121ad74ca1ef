import { Component, type ReactNode, Suspense, useEffect } from 'react';
import { ChunkLoadError, chunkListeners } from './onDemand.tsx';

interface LazyBoundaryProps {
  /** Shown while a chunk loads. */
  fallback?: ReactNode;
  /** Shown when a chunk failed to load. Without it, the failure goes to the next error boundary, as every other error does. */
  errorFallback?(retry: () => void): ReactNode;
  onError?(): void;
  /** Retries a failed chunk when this changes to a truthy value. Mounting again and the network's return also retry. */
  resetKey?: unknown;
  children: ReactNode;
}

interface LazyBoundaryState {
  failure?: { error: unknown };
}

/** `Suspense` plus an error boundary for `onDemand` components. */
export class LazyBoundary extends Component<LazyBoundaryProps, LazyBoundaryState> {
  override state: LazyBoundaryState = {};

  static getDerivedStateFromError = (error: unknown) => ({ failure: { error } });

  retry = () => this.setState({ failure: undefined });

  retryWhenOnline = () => this.state.failure && this.retry();

  override componentDidMount() {
    window.addEventListener('online', this.retryWhenOnline);
  }

  override componentWillUnmount() {
    window.removeEventListener('online', this.retryWhenOnline);
  }

  override componentDidCatch(error: unknown) {
    if (!(error instanceof ChunkLoadError)) return;
    error.reset();
    this.props.onError?.();
  }

  override componentDidUpdate(previous: LazyBoundaryProps, { failure }: LazyBoundaryState) {
    const { resetKey } = this.props;
    if (failure && resetKey && resetKey !== previous.resetKey) this.retry();
  }

  override render() {
    const { fallback, errorFallback, children } = this.props;
    const { failure } = this.state;
    if (!failure) return <Suspense fallback={<Loading onChunkLoaded={this.retry}>{fallback}</Loading>}>{children}</Suspense>;
    if (failure.error instanceof ChunkLoadError && errorFallback) return errorFallback(this.retry);
    throw failure.error;
  }
}

/** React keeps a fallback on screen for at least 300 ms unless its boundary re-renders, so this re-renders it when a chunk arrives. */
function Loading({ onChunkLoaded, children }: { onChunkLoaded(): void; children: ReactNode }) {
  useEffect(() => {
    chunkListeners.add(onChunkLoaded);
    return () => void chunkListeners.delete(onChunkLoaded);
  }, [onChunkLoaded]);
  return children;
}
