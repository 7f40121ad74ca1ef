import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';
import type { Icon } from './icon.ts';

interface EmptyStateProps {
  title: string;
  children?: ReactNode;
  icon?: Icon;
  /** URL of an image to show instead of the icon. */
  image?: string;
  action?: ReactNode;
  className?: string;
}

/** The placeholder for an empty list, with an optional call to action. */
export function EmptyState({ title, children, icon: IconComponent, image, action, className }: EmptyStateProps) {
  return (
    <div className={cx('mx-auto flex max-w-90 flex-col items-center px-6 py-12 text-center', className)}>
      {image && <img src={image} alt="" width={132} height={132} className="mb-4 size-33 object-contain" />}
      {IconComponent && !image && (
        <span className="mb-4 grid size-18 place-items-center rounded-full bg-linear-to-br from-amber/22 to-orange/8 text-amber">
          <IconComponent aria-hidden size={30} />
        </span>
      )}
      <h2 className="text-xl font-extrabold text-balance text-white">{title}</h2>
      {children && <div className="mt-1.5 text-muted">{children}</div>}
      {action && <div className="mt-5">{action}</div>}
    </div>
  );
}
