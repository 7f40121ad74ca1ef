import type { ComponentProps } from 'react';
import { LazyBoundary, loadFailure, onDemand } from '#/client/kit/index.ts';

const PostPoll = onDemand(async () => ({ default: (await import('../PostPoll.tsx')).PostPoll }));

const FRAME_HEIGHT = 78;
const OPTION_HEIGHT = 52;

/** Loaded on demand, because few posts have a poll. The fallback has the poll's usual height, so that the card does not jump. */
export const CardPoll = (props: ComponentProps<typeof PostPoll>) => (
  <LazyBoundary
    fallback={<div className="rounded-card bg-card" style={{ height: FRAME_HEIGHT + OPTION_HEIGHT * props.poll.options.length }} />}
    errorFallback={loadFailure}
  >
    <PostPoll {...props} />
  </LazyBoundary>
);
