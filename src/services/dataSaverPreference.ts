import { currentUserId, onAccountChange } from './accountScope.ts';
import { createStore, storedText, useStore, windowSignal } from './lib/index.ts';

const stored = storedText('kelumi:data-saver');
const changed = windowSignal<boolean | undefined>('kelumi:data-saver-change');

/** Whether videos load in lower quality. On unless a signed-in user has switched it off. */
export const isDataSaverEnabled = (): boolean => !currentUserId() || ['', 'true'].includes(stored.read());

export function setDataSaverEnabled(wanted: boolean): void {
  const enabled = wanted || !currentUserId();
  stored.write(String(enabled));
  changed.send(enabled);
}

const dataSaver = createStore({ enabled: isDataSaverEnabled() });
const reload = () => dataSaver.set({ enabled: isDataSaverEnabled() });

onAccountChange(reload);
if (typeof window !== 'undefined') {
  changed.listen((enabled) => (typeof enabled === 'boolean' ? dataSaver.set({ enabled }) : reload()));
  // Another tab may have changed it.
  window.addEventListener('storage', reload);
}

export const useDataSaver = (): boolean => useStore(dataSaver, ({ enabled }) => enabled);
