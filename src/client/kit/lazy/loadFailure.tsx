import { WifiOff } from 'lucide-react';
import { Button } from '../controls/Button.tsx';
import { EmptyState } from '../controls/EmptyState.tsx';
import { LOAD_FAILURE } from './onDemand.tsx';

/** The `errorFallback` for a screen or section whose chunk failed to load. */
export const loadFailure = (retry: () => void) => (
  <div role="alert">
    <EmptyState icon={WifiOff} title="Not loaded" action={<Button onClick={retry}>Try again</Button>}>
      {LOAD_FAILURE}
    </EmptyState>
  </div>
);
