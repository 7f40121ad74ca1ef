import { useEffect, useEffectEvent, useState } from 'react';

/** While active, Android's back gesture calls `onBack` instead of leaving the app. `Sheet` and `SideDrawer` have this built in. */
export function useBackGesture(isActive: boolean, onBack: () => void): void {
  // A watcher works once.
  const [uses, setUses] = useState(0);
  const handleBack = useEffectEvent(onBack);
  useEffect(() => {
    // Elsewhere it would react to Escape, which overlays handle themselves.
    if (!isActive || !('CloseWatcher' in window) || !navigator.userAgent.includes('Android')) return;
    const watcher = new CloseWatcher();
    watcher.onclose = () => {
      setUses(uses + 1);
      handleBack();
    };
    return () => watcher.destroy();
  }, [isActive, uses]);
}
