import { Tabs as Base } from '@base-ui/react/tabs';
import type { ReactNode } from 'react';
import { centreInRow } from '../helpers/centreInRow.ts';
import { cx } from '../helpers/cx.ts';
import type { Icon } from './icon.ts';

export interface Tab<Value extends string> {
  value: Value;
  label: string;
  /** Shown instead of the label, which remains the accessible name. */
  icon?: Icon;
}

interface TabsProps<Value extends string> {
  label: string;
  tabs: readonly Tab<Value>[];
  value: Value;
  onChange(value: Value): void;
  /** The content of the selected tab. */
  children: ReactNode;
  className?: string;
}

/** A tab bar with the selected tab's panel below it. */
export function Tabs<Value extends string>({ label, tabs, value, onChange, children, className }: TabsProps<Value>) {
  return (
    <Base.Root value={value} onValueChange={(next: Value) => onChange(next)} className={className}>
      <Base.List aria-label={label} className="scroll-row relative border-b border-hairline">
        {tabs.map(({ value: tabValue, label: text, icon: IconComponent }) => (
          <Base.Tab
            key={tabValue}
            ref={tabValue === value ? centreInRow : undefined}
            value={tabValue}
            aria-label={IconComponent && text}
            title={IconComponent && text}
            className={cx(
              'grid min-h-12 flex-1 place-items-center rounded-card px-4 text-sm font-bold whitespace-nowrap transition-colors',
              tabValue === value ? 'text-white' : 'text-muted hover:text-soft',
            )}
          >
            {IconComponent ? <IconComponent aria-hidden size={21} /> : text}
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
