/*
 * Gives the profile's lists a common look for loading, announced to screen readers through the
 * status role, and for a failure with a retry button.
 */
import { WifiOff } from 'lucide-react';
import { Button, EmptyState, Spinner } from '#/client/kit/index.ts';

export const Loading = ({ children }: { children: string }) => (
  <p role="status" className="flex items-center justify-center gap-2.5 py-16 text-muted">
    <Spinner size={18} />
    {children}
  </p>
);

export const LoadFailed = ({ title, onRetry }: { title: string; onRetry(): void }) => (
  <EmptyState icon={WifiOff} title={title} action={<Button onClick={onRetry}>Try again</Button>} />
);
