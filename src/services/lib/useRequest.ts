import { useEffect, useEffectEvent, useState } from 'react';

interface Request<Data> {
  /** Undefined while loading and after a failure. */
  data?: Data;
  error?: unknown;
  isLoading: boolean;
  reload(): void;
}

/**
 * Calls `load` on mount and whenever `key` changes, and drops outdated responses. An empty key loads nothing. After a failure, tries again
 * once the network is back.
 */
export function useRequest<Data>(key: string, load: () => Promise<Data>, warning?: string): Request<Data> {
  const [attempt, setAttempt] = useState(0);
  const [result, setResult] = useState<{ id: string; data?: Data; error?: unknown }>();
  const id = key && `${key} ${attempt}`;
  const start = useEffectEvent(load);
  useEffect(() => {
    if (!id) return;
    let isCurrent = true;
    start().then(
      (data) => isCurrent && setResult({ id, data }),
      (error: unknown) => {
        if (!isCurrent) return;
        if (warning) console.warn(warning, error);
        setResult({ id, error });
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [id, warning]);
  const current = result?.id === id ? result : undefined;
  const hasFailed = Boolean(current?.error);
  useEffect(() => {
    if (!hasFailed) return;
    const retry = () => setAttempt((count) => count + 1);
    window.addEventListener('online', retry);
    return () => window.removeEventListener('online', retry);
  }, [hasFailed]);
  return { data: current?.data, error: current?.error, isLoading: id !== '' && !current, reload: () => setAttempt((count) => count + 1) };
}
