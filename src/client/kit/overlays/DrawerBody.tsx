import { Drawer } from '@base-ui/react/drawer';
import type { ReactNode, Ref } from 'react';
import { cx } from '../helpers/cx.ts';

export interface DrawerBodyProps {
  /** Pinned below the title while the content scrolls. */
  header?: ReactNode;
  /** Pinned to the bottom while the content scrolls. */
  footer?: ReactNode;
  children: ReactNode;
}

/** What a sheet and a side drawer show below their title. */
export function DrawerBody({ ref, header, footer, children }: DrawerBodyProps & { ref?: Ref<HTMLDivElement> }) {
  return (
    <>
      {header && <div className="shrink-0 px-5 pb-3">{header}</div>}
      <Drawer.Content
        ref={ref}
        className={cx(
          'min-h-0 flex-1 overflow-y-auto overscroll-contain px-5 pt-1',
          footer ? 'pb-4' : 'pb-[calc(env(safe-area-inset-bottom)+1.5rem)]',
        )}
      >
        {children}
      </Drawer.Content>
      {footer && <div className="shrink-0 border-t border-hairline px-5 pt-3 pb-[calc(env(safe-area-inset-bottom)+0.75rem)]">{footer}</div>}
    </>
  );
}
