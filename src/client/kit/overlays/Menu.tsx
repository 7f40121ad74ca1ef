import { Menu as Base } from '@base-ui/react/menu';
import { Check } from 'lucide-react';
import { type ReactElement, useLayoutEffect, useRef, useState } from 'react';
import type { Icon } from '../controls/icon.ts';
import { cx } from '../helpers/cx.ts';
import { contained, overlayRoot, useLayer } from './layers.ts';

export interface MenuItem {
  label: string;
  onSelect(): void;
  icon?: Icon;
  /** Shown in red, for destructive actions. */
  danger?: boolean;
  disabled?: boolean;
  /** Marks the current choice with a check. */
  checked?: boolean;
}

interface MenuProps {
  /** The button that opens it, an `IconButton` or a `Button`. */
  trigger: ReactElement;
  /** Falsy entries are skipped, so items can be conditional. */
  items: readonly (MenuItem | false | null | undefined)[];
  align?: 'start' | 'center' | 'end';
  /** Opens on mount, for a menu that is lazy-loaded by the click on its trigger. */
  defaultOpen?: boolean;
}

/** A dropdown menu anchored to its trigger. */
export function Menu({ trigger, items, align = 'end', defaultOpen = false }: MenuProps) {
  const [open, setOpen] = useState(false);
  const triggerRef = useRef<HTMLButtonElement>(null);
  useLayoutEffect(() => {
    if (!defaultOpen) return;
    // This trigger has replaced the button that was clicked. Overlays that the items open return the focus to it.
    triggerRef.current?.focus({ preventScroll: true });
    setOpen(true);
  }, [defaultOpen]);
  const onOpenChange = useLayer({ open, onClose: () => setOpen(false) });
  return (
    <Base.Root
      open={open}
      onOpenChange={(next, details) => {
        if (next) setOpen(true);
        else onOpenChange(next, details);
      }}
    >
      <Base.Trigger ref={triggerRef} render={trigger} />
      <Base.Portal container={overlayRoot()} {...contained}>
        <div {...contained} className="contents">
          {/* Above the toasts, which would hide its first items. */}
          <Base.Positioner align={align} sideOffset={6} collisionPadding={12} className="z-101 outline-none">
            <Base.Popup className="max-w-(--available-width) min-w-52 origin-(--transform-origin) rounded-media bg-raised p-1.5 shadow-[0_16px_48px_rgb(0_0_0/0.6)] ring-1 ring-hairline outline-none transition duration-150 ease-out data-ending-style:scale-95 data-ending-style:opacity-0 starting:scale-90 starting:opacity-0">
              {items.map(
                (item) =>
                  item && (
                    <Base.Item
                      key={item.label}
                      onClick={item.onSelect}
                      disabled={item.disabled}
                      className={cx(
                        'flex min-h-11 cursor-pointer items-center gap-3 rounded-card px-3 font-semibold outline-none select-none data-disabled:opacity-45 data-highlighted:bg-white/8',
                        item.danger ? 'text-red-soft' : 'text-white',
                      )}
                    >
                      {item.icon && <item.icon aria-hidden size={19} className="shrink-0" />}
                      {item.label}
                      {item.checked && <Check role="img" aria-label="Selected" size={18} className="ml-auto shrink-0 text-amber" />}
                    </Base.Item>
                  ),
              )}
            </Base.Popup>
          </Base.Positioner>
        </div>
      </Base.Portal>
    </Base.Root>
  );
}
