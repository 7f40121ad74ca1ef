import { Drawer } from '@base-ui/react/drawer';
import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { cx } from '../helpers/cx.ts';
import { Cover } from './Cover.tsx';
import { DrawerBody, type DrawerBodyProps } from './DrawerBody.tsx';
import { contained, type OverlayProps, overlayRoot, SWIPE_BACKDROP, useLayer } from './layers.ts';

const SIZES = {
  /** Fits its content. */
  auto: '',
  /** Leaves the post behind it visible; grows when the on-screen keyboard opens. */
  medium: 'h-[max(min(70dvh,100dvh-14.0625rem),25rem+var(--drawer-keyboard-inset,0px))]',
  large: 'h-[85dvh]',
  full: 'h-[calc(100dvh-3.5rem)]',
};

interface SheetProps extends OverlayProps, DrawerBodyProps {
  /** Called after the closing animation, when it is safe to unmount. */
  onClosed?(): void;
  /** Also the accessible name. */
  title: string;
  titleHidden?: boolean;
  /** Accessible name of the close button. Omit it for no button. */
  closeLabel?: string;
  /** The height. Defaults to "auto". */
  size?: keyof typeof SIZES;
  /** Adds a warm glow at the top. */
  glow?: boolean;
  /** Rendered edge to edge behind the content. */
  background?: ReactNode;
}

export function Sheet(props: SheetProps) {
  const { open, onClose, onClosed, title, titleHidden, closeLabel, header, footer, glow, background, children } = props;
  const { size = 'auto', dismissible = true } = props;
  const hidesPage = size === 'large' || size === 'full';
  const onOpenChange = useLayer(props);
  return (
    <Drawer.Root open={open} onOpenChange={onOpenChange} onOpenChangeComplete={(isOpen) => !isOpen && onClosed?.()}>
      <Drawer.VirtualKeyboardProvider>
        <Drawer.Portal container={overlayRoot()} {...contained}>
          <div {...contained} className="contents">
            <Drawer.Backdrop forceRender className={cx(SWIPE_BACKDROP, size === 'medium' ? 'bg-black/40' : 'bg-black/70')} />
            <Drawer.Viewport className="fixed inset-0 z-50 flex items-end justify-center">
              <Drawer.Popup
                {...(dismissible !== true && { 'data-base-ui-swipe-ignore': '' })}
                className={cx(
                  'relative flex w-full max-w-column flex-col rounded-t-sheet bg-panel text-soft outline-none',
                  // Covers the gap below while a swipe pulls the sheet up.
                  'after:absolute after:inset-x-0 after:top-full after:h-24 after:bg-panel',
                  '[transform:translateY(var(--drawer-swipe-movement-y,0px))] transition-transform duration-300 ease-out data-swiping:duration-0 data-swiping:select-none',
                  'data-ending-style:[transform:translateY(100%)] starting:[transform:translateY(100%)]',
                  'data-ending-style:duration-[calc(var(--drawer-swipe-strength,1)*280ms)]',
                  'pb-[var(--drawer-keyboard-inset,0px)]',
                  SIZES[size],
                  size !== 'large' && 'max-h-[calc(100dvh-3.5rem)]',
                  glow && 'glow',
                )}
              >
                {background && <div className="absolute inset-0 -z-1 overflow-hidden rounded-t-sheet">{background}</div>}
                <div aria-hidden className="mx-auto mt-2.5 h-1 w-10 shrink-0 rounded-full bg-white/20" />
                <Drawer.Title className={cx('px-5 pt-3 pb-3 text-lg font-extrabold text-white', titleHidden && 'sr-only')}>
                  {title}
                </Drawer.Title>
                <DrawerBody header={header} footer={footer}>
                  {hidesPage ? <Cover open={open}>{children}</Cover> : children}
                </DrawerBody>
                {/* Last in the DOM, so that initial focus goes to the content. */}
                {closeLabel && (
                  <IconButton
                    label={closeLabel}
                    icon={X}
                    variant="faint"
                    onClick={onClose}
                    className={cx('absolute right-2', titleHidden ? 'top-3' : 'top-4.5')}
                  />
                )}
              </Drawer.Popup>
            </Drawer.Viewport>
          </div>
        </Drawer.Portal>
      </Drawer.VirtualKeyboardProvider>
    </Drawer.Root>
  );
}
