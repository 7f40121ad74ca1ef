/*
 * Gives the switcher's views their common props and a hook that subscribes them to the whole
 * state.
 */
import { useStore } from '#/services/lib/index.ts';
import type { Switcher, SwitcherHost, SwitcherState } from './switcher.ts';

export interface ViewProps {
  switcher: Switcher;
  host: SwitcherHost;
}

export const useSwitcher = (switcher: Switcher): SwitcherState => useStore(switcher, (state) => state);
