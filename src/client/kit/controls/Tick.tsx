import { Check } from 'lucide-react';
import { cx } from '../helpers/cx.ts';

/** The visible part of a radio button, or with `square` of a checkbox, whose native input is hidden. */
export const Tick = ({ checked, square }: { checked: boolean; square?: boolean }) => (
  <span
    aria-hidden
    className={cx(
      'grid size-5.5 shrink-0 place-items-center',
      square ? 'rounded-tail' : 'rounded-full',
      checked ? 'bg-amber text-ink' : 'ring-[1.5px] ring-white/35 ring-inset',
    )}
  >
    {checked && <Check size={14} strokeWidth={3.5} />}
  </span>
);
