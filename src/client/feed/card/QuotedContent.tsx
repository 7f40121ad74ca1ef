import type { ComponentProps } from 'react';
import { LazyBoundary, loadFailure, onDemand } from '#/client/kit/index.ts';

const QuotedBlocks = onDemand(() => import('./QuotedBlocks.tsx'));

export const preloadQuotedContent = QuotedBlocks.preload;

/** What a quote or a reposted comment refers to. Loaded on demand, because such posts only exist after the user made one. */
export const QuotedContent = (props: ComponentProps<typeof QuotedBlocks>) => (
  <LazyBoundary errorFallback={loadFailure}>
    <QuotedBlocks {...props} />
  </LazyBoundary>
);
