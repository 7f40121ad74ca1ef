import { DemoNote } from '#/client/kit/index.ts';

/** For every sheet that offers a repost or a quote, which the server does not store. */
export const LocalPostNote = ({ className }: { className?: string }) => (
  <DemoNote className={className}>Only you see your reposts and quotes, until your feed reloads. They earn nothing yet.</DemoNote>
);
