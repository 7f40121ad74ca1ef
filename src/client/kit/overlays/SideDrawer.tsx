import { Drawer } from '@base-ui/react/drawer';
import { ChevronLeft, X } from 'lucide-react';
import { useLayoutEffect, useRef } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { cx } from '../helpers/cx.ts';
import { DrawerBody, type DrawerBodyProps } from './DrawerBody.tsx';
import { contained, type OverlayProps, overlayRoot, SWIPE_BACKDROP, useLayer } from './layers.ts';

interface SideDrawerProps extends OverlayProps, DrawerBodyProps {
  /** Also the accessible name. Changing it scrolls the content back to the top. */
  title: string;
  /** Accessible name of the close button. Defaults to "Close". */
  closeLabel?: string;
  /** Shows a back arrow before the title, for a sub-panel. */
  onBack?(): void;
  /** Added to the panel, for example to override theme tokens inside it. */
  className?: string;
}

/** A full-height panel that slides in from the right edge of the app's column. */
export function SideDrawer(props: SideDrawerProps) {
  const { open, onClose, dismissible = true, title, closeLabel = 'Close', onBack, header, footer, className, children } = props;
  const onOpenChange = useLayer(props);
  const content = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new title means a new sub-panel
  useLayoutEffect(() => void content.current?.scrollTo(0, 0), [title]);
  return (
    <Drawer.Root open={open} onOpenChange={onOpenChange} swipeDirection="right">
      <Drawer.Portal container={overlayRoot()} {...contained}>
        <div {...contained} className="contents">
          <Drawer.Backdrop forceRender className={cx(SWIPE_BACKDROP, 'bg-black/70')} />
          <Drawer.Viewport className="fixed inset-0 z-50 mx-auto flex max-w-column justify-end overflow-clip">
            <Drawer.Popup
              {...(dismissible !== true && { 'data-base-ui-swipe-ignore': '' })}
              className={cx(
                // The strip left of the panel stays wide enough to tap.
                'relative flex h-full w-[calc(100%-44px)] max-w-95 flex-col rounded-l-sheet bg-panel text-soft ring-1 ring-hairline outline-none',
                // Without this, a sideways swipe that the drawer ignores triggers the browser's back gesture.
                'touch-pan-y touch-pinch-zoom',
                // Covers the gap at the right when a swipe pulls the panel to the left.
                'after:absolute after:inset-y-0 after:left-full after:w-24 after:bg-panel',
                '[transform:translateX(var(--drawer-swipe-movement-x,0px))] transition-transform duration-300 ease-out data-swiping:duration-0 data-swiping:select-none',
                'data-ending-style:[transform:translateX(100%)] starting:[transform:translateX(100%)]',
                'data-ending-style:duration-[calc(var(--drawer-swipe-strength,1)*280ms)]',
                className,
              )}
            >
              <div className="flex shrink-0 items-center gap-1 px-2 pt-[calc(env(safe-area-inset-top)+0.75rem)] pb-2">
                {onBack && <IconButton label="Back" icon={ChevronLeft} onClick={onBack} />}
                <Drawer.Title
                  className={cx(
                    'min-w-0 flex-1 truncate text-lg font-extrabold text-white max-[21rem]:text-base max-[21rem]:whitespace-normal',
                    !onBack && 'pl-3',
                  )}
                >
                  {title}
                </Drawer.Title>
                <IconButton label={closeLabel} icon={X} variant="faint" onClick={onClose} />
              </div>
              <DrawerBody ref={content} header={header} footer={footer}>
                {children}
              </DrawerBody>
            </Drawer.Popup>
          </Drawer.Viewport>
        </div>
      </Drawer.Portal>
    </Drawer.Root>
  );
}
