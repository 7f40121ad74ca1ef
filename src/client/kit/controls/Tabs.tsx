import { Tabs as Base } from '@base-ui/react/tabs';
import type { ReactNode } from 'react';
import { cx } from '../helpers/cx.ts';
import type { Icon } from './icon.ts';

export interface Tab<Value extends string> {
  value: Value;
  label: string;
  /** Drawn in place of the label, which still names the tab. */
  icon?: Icon;
}

interface TabsProps<Value extends string> {
  label: string;
  tabs: readonly Tab<Value>[];
  value: Value;
  onChange(value: Value): void;
  /** What belongs to the open tab. */
  children: ReactNode;
  className?: string;
}

/** Views of one screen side by side, with the open one below. */
export function Tabs<Value extends string>({ label, tabs, value, onChange, children, className }: TabsProps<Value>) {
  return (
    <Base.Root value={value} onValueChange={(next: Value) => onChange(next)} className={className}>
      <Base.List aria-label={label} className="scroll-row relative border-b border-hairline">
        {tabs.map(({ value: own, label: text, icon: Sign }) => (
          <Base.Tab
            key={own}
            value={own}
            aria-label={Sign && text}
            title={Sign && text}
            className={cx(
              'grid h-12 flex-1 place-items-center rounded-card px-4 text-sm font-bold whitespace-nowrap transition-colors',
              own === value ? 'text-white' : 'text-muted hover:text-soft',
            )}
          >
            {Sign ? <Sign aria-hidden size={21} /> : text}
          </Base.Tab>
        ))}
        <Base.Indicator className="absolute bottom-0 left-(--active-tab-left) h-[3px] w-(--active-tab-width) rounded-full bg-amber transition-[left,width] duration-300 ease-out" />
      </Base.List>
      <Base.Panel key={value} value={value} className="focus-visible:outline-offset-[-2px]">
        {children}
      </Base.Panel>
    </Base.Root>
  );
}
