import { Drawer } from '@base-ui/react/drawer';
import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { cx } from '../helpers/cx.ts';
import { contained, overlayRoot, useLayer } from './layers.ts';

interface SheetProps {
  open: boolean;
  /** The wish to close it: by swipe, Escape or a press beside it. */
  onClose(): void;
  /** It has left the screen: now its owner may drop it. */
  onClosed?(): void;
  /** Names the sheet. */
  title: string;
  titleHidden?: boolean;
  /** Names the cross in the corner; without it there is none. */
  closeLabel?: string;
  /** Stays below the title while the content scrolls. */
  header?: ReactNode;
  /** Stays at the lower edge, above a phone's keyboard. */
  footer?: ReactNode;
  /** Takes its full height, also while there is little in it. */
  tall?: boolean;
  /** Always of one height, which leaves in sight what it belongs to. */
  low?: boolean;
  /** Warm light, for a moment that matters. */
  glow?: boolean;
  /** Stays until its matter is done: always of one height, and it cannot be swiped away. */
  held?: boolean;
  /** Drawn behind everything, up to the edges. */
  background?: ReactNode;
  children: ReactNode;
}

/** A panel that comes up from the lower edge and can be swiped away. */
export function Sheet(props: SheetProps) {
  const { open, onClose, onClosed, title, titleHidden, closeLabel, header, footer, tall, low, glow, held, background, children } = props;
  const onOpenChange = useLayer(open, onClose);
  return (
    <Drawer.Root open={open} onOpenChange={onOpenChange} onOpenChangeComplete={(isOpen) => !isOpen && onClosed?.()}>
      <Drawer.VirtualKeyboardProvider>
        <Drawer.Portal container={overlayRoot()} {...contained}>
          <div {...contained} className="contents">
            <Drawer.Backdrop
              forceRender
              className={cx(
                low ? 'bg-black/40' : 'bg-black/70',
                'fixed inset-0 z-50 opacity-[calc(1-var(--drawer-swipe-progress,0))] transition-opacity duration-300',
                'data-ending-style:opacity-0 starting:opacity-0 data-swiping:duration-0',
              )}
            />
            <Drawer.Viewport className="fixed inset-0 z-50 flex items-end justify-center">
              <Drawer.Popup
                {...(held && { 'data-base-ui-swipe-ignore': '' })}
                className={cx(
                  'relative flex w-full max-w-column flex-col rounded-t-sheet bg-panel text-soft outline-none',
                  // Covers the gap below while a swipe pulls the sheet up.
                  'after:absolute after:inset-x-0 after:top-full after:h-24 after:bg-panel',
                  '[transform:translateY(var(--drawer-swipe-movement-y,0px))] transition-transform duration-300 ease-out data-swiping:duration-0 data-swiping:select-none',
                  'data-ending-style:[transform:translateY(100%)] starting:[transform:translateY(100%)]',
                  'data-ending-style:duration-[calc(var(--drawer-swipe-strength,1)*280ms)]',
                  'pb-[var(--drawer-keyboard-inset,0px)]',
                  tall && 'h-[calc(100dvh-56px)]',
                  // Above a keyboard it needs the room that it leaves free otherwise.
                  low && 'h-[max(min(70dvh,100dvh-225px),400px+var(--drawer-keyboard-inset,0px))]',
                  glow && 'glow',
                  held ? 'h-[85dvh]' : 'max-h-[calc(100dvh-56px)]',
                )}
              >
                {background && <div className="absolute inset-0 -z-1 overflow-hidden rounded-t-sheet">{background}</div>}
                <div aria-hidden className="mx-auto mt-2.5 h-1 w-10 shrink-0 rounded-full bg-white/20" />
                <Drawer.Title className={cx('px-5 pt-3 pb-3 text-lg font-extrabold text-white', titleHidden && 'sr-only')}>
                  {title}
                </Drawer.Title>
                {header && <div className="shrink-0 px-5 pb-3">{header}</div>}
                <Drawer.Content
                  className={cx(
                    'min-h-0 flex-1 overflow-y-auto overscroll-contain px-5 pt-1',
                    footer ? 'pb-4' : 'pb-[calc(env(safe-area-inset-bottom)+24px)]',
                  )}
                >
                  {children}
                </Drawer.Content>
                {footer && (
                  <div className="shrink-0 border-t border-hairline px-4 pt-3 pb-[calc(env(safe-area-inset-bottom)+12px)]">{footer}</div>
                )}
                {/* Last, so that the focus begins at what the sheet is about. */}
                {closeLabel && (
                  <IconButton label={closeLabel} icon={X} variant="faint" onClick={onClose} className="absolute top-3 right-2" />
                )}
              </Drawer.Popup>
            </Drawer.Viewport>
          </div>
        </Drawer.Portal>
      </Drawer.VirtualKeyboardProvider>
    </Drawer.Root>
  );
}
