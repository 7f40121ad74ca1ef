import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';
import type { Icon } from './icon.ts';

interface EmptyStateProps {
  title: string;
  children?: ReactNode;
  icon?: Icon;
  /** Address of a picture in place of the icon. */
  picture?: string;
  action?: ReactNode;
  className?: string;
}

/** What a list says that holds nothing, and what to do about it. */
export function EmptyState({ title, children, icon: Sign, picture, action, className }: EmptyStateProps) {
  return (
    <div className={cx('mx-auto flex max-w-90 flex-col items-center px-6 py-12 text-center', className)}>
      {picture && <img src={picture} alt="" width={132} height={132} className="mb-4 size-33 object-contain" />}
      {Sign && !picture && (
        <span className="mb-4 grid size-18 place-items-center rounded-full bg-linear-to-br from-amber/22 to-orange/8 text-amber">
          <Sign aria-hidden size={30} />
        </span>
      )}
      <h2 className="text-xl font-extrabold text-balance text-white">{title}</h2>
      {children && <div className="mt-1.5 text-muted">{children}</div>}
      {action && <div className="mt-5">{action}</div>}
    </div>
  );
}
