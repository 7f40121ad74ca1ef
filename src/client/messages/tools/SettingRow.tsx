/*
 * Provides the look of a settings list: a card, an amber icon and a full-width button row that
 * ends in a chevron.
 */
import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import type { Icon } from '#/client/kit/index.ts';

/** The card around a list of rows. */
export const ROW_GROUP = 'divide-y divide-hairline overflow-hidden rounded-card bg-card';

/**
 * Hidden from screen readers, since the label beside it already names the row.
 */
export const RowIcon = ({ icon: IconComponent }: { icon: Icon }) => <IconComponent aria-hidden size={20} className="shrink-0 text-amber" />;

interface SettingRowProps {
  icon: Icon;
  label: string;
  hint?: string;
  /**
   * The current setting, shown before the chevron. It may be any node, not just text.
   */
  value?: ReactNode;
  disabled?: boolean;
  onClick(): void;
}

/**
 * The label column has `min-w-0` so that it can shrink, while the icon and the value keep their
 * width.
 */
export function SettingRow({ icon, label, hint, value, disabled, onClick }: SettingRowProps) {
  return (
    <button
      type="button"
      disabled={disabled}
      onClick={onClick}
      className="flex min-h-14 w-full items-center gap-3.5 py-2.5 pr-2.5 pl-4 text-left -outline-offset-2! transition-colors hover:bg-white/4 disabled:opacity-45"
    >
      <RowIcon icon={icon} />
      <span className="min-w-0 flex-1">
        <span className="block font-semibold text-white">{label}</span>
        {hint && <span className="block text-sm text-muted">{hint}</span>}
      </span>
      <span className="flex shrink-0 items-center gap-1.5 text-sm text-muted">
        {value}
        <ChevronRight aria-hidden size={18} />
      </span>
    </button>
  );
}
