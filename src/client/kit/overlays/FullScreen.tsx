import { Dialog as Base } from '@base-ui/react/dialog';
import { ChevronLeft, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { cx } from '../helpers/cx.ts';
import { BottomDock } from './BottomStack.tsx';
import { Cover } from './Cover.tsx';
import { contained, type OverlayProps, overlayRoot, useLayer } from './layers.ts';

interface FullScreenProps extends OverlayProps {
  title: string;
  /** Shows a back arrow instead of the close icon. */
  back?: boolean;
  /** No top bar and no padding. The children must provide their own close button. */
  bare?: boolean;
  /** Shown at the right of the top bar. */
  action?: ReactNode;
  /** Pinned to the bottom while the content scrolls. */
  footer?: ReactNode;
  /** Adds a warm glow at the top. */
  glow?: boolean;
  /** Fills the window instead of the app's column. */
  fullWidth?: boolean;
  /** Added to the panel, for example to override theme tokens inside it. */
  className?: string;
  children: ReactNode;
}

export function FullScreen(props: FullScreenProps) {
  const { open, onClose, title, back, bare, action, footer, glow, fullWidth, className, children } = props;
  const onOpenChange = useLayer(props);
  return (
    <Base.Root open={open} onOpenChange={onOpenChange} disablePointerDismissal>
      <Base.Portal container={overlayRoot()} {...contained}>
        <div {...contained} className="contents">
          <Base.Backdrop
            forceRender
            className={cx(
              'fixed inset-0 z-50 bg-ground transition-opacity duration-200 data-ending-style:opacity-0 starting:opacity-0',
              glow && 'glow',
            )}
          />
          <Base.Viewport className="fixed inset-0 z-50 flex justify-center">
            <Base.Popup
              className={cx(
                'flex h-full w-full flex-col text-soft outline-none transition duration-300 ease-out',
                'data-ending-style:translate-y-6 data-ending-style:opacity-0 data-ending-style:duration-200 starting:translate-y-10 starting:opacity-0',
                !fullWidth && 'column-edge max-w-column',
                className,
              )}
            >
              {bare ? (
                <Base.Title className="sr-only">{title}</Base.Title>
              ) : (
                <header className="grid shrink-0 grid-cols-[1fr_auto_1fr] items-center gap-2 px-3 pt-[calc(env(safe-area-inset-top)+0.5rem)] pb-2">
                  <IconButton label={back ? 'Back' : 'Close'} icon={back ? ChevronLeft : X} onClick={onClose} />
                  <Base.Title className="truncate text-lg font-extrabold text-white max-[21rem]:text-center max-[21rem]:text-base max-[21rem]:whitespace-normal">
                    {title}
                  </Base.Title>
                  <div className="flex justify-end">{action}</div>
                </header>
              )}
              <div
                className={cx(
                  'min-h-0 flex-1 overflow-y-auto overscroll-contain',
                  !bare && 'px-5 pb-[calc(env(safe-area-inset-bottom)+1.5rem)]',
                )}
              >
                <Cover open={open}>{children}</Cover>
              </div>
              {footer && (
                <div className="shrink-0 border-t border-hairline px-5 pt-3 pb-[calc(env(safe-area-inset-bottom)+0.75rem)]">{footer}</div>
              )}
              <BottomDock />
            </Base.Popup>
          </Base.Viewport>
        </div>
      </Base.Portal>
    </Base.Root>
  );
}
