import { cx } from '#/client/kit/index.ts';

/** `large` suits a reaction that is wider than the floating frame. */
export const ReactionSticker = ({ label, large }: { label: string; large: boolean }) => (
  <span className={cx('accent -rotate-3 rounded-full px-2.5 py-1 font-extrabold whitespace-nowrap', large ? 'text-lg' : 'text-2xs')}>
    {label}
  </span>
);
