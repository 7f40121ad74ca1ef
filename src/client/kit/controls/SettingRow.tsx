import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';
import type { Icon } from './icon.ts';
import { Tag } from './Tag.tsx';

interface SettingRowProps {
  id?: string;
  /** A tooltip. */
  title?: string;
  icon?: Icon;
  label: string;
  hint?: string;
  /** The current setting, cut off if it is too long. */
  value?: ReactNode;
  /** A tag in place of a value. */
  badge?: string;
  endIcon?: Icon;
  disabled?: boolean;
  onClick(): void;
  className?: string;
}

/** A row that opens a setting. The class `row-group` makes a card of several; `Switch` is the row for an on/off setting. */
export function SettingRow(props: SettingRowProps) {
  const { icon: RowIcon, label, hint, value, badge, endIcon: EndIcon = ChevronRight, className, ...button } = props;
  return (
    <button
      type="button"
      {...button}
      className={cx(
        'flex min-h-14 w-full items-center gap-3.5 py-2.5 pr-2.5 pl-4 text-left -outline-offset-2! transition-colors hover:bg-white/4 disabled:opacity-45',
        className,
      )}
    >
      {RowIcon && <RowIcon aria-hidden size={20} className="shrink-0 text-amber" />}
      <span className="flex min-w-0 flex-1 items-center gap-3.5 large-text:flex-wrap">
        <span className={value && !hint && !badge ? 'max-w-3/4 shrink-0 large-text:max-w-full' : 'min-w-0 flex-1 large-text:basis-32'}>
          <span className="block font-semibold text-white">{label}</span>
          {hint && <span className="block text-sm text-muted">{hint}</span>}
        </span>{' '}
        {value && <span className="ml-auto truncate text-sm text-muted tabular-nums">{value}</span>}
        {badge && <Tag>{badge}</Tag>}
      </span>
      <EndIcon aria-hidden size={18} className="-ml-2 shrink-0 text-muted" />
    </button>
  );
}
