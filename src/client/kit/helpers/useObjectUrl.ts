import { useEffect, useState } from 'react';
import { revokeSoon } from '#/services/lib/revokeSoon.ts';

/** An object URL for the file, revoked when the file changes or on unmount. */
export function useObjectUrl(file: Blob | null | undefined): string | undefined {
  const [url, setUrl] = useState<string>();
  useEffect(() => {
    if (!file) return;
    const objectUrl = URL.createObjectURL(file);
    setUrl(objectUrl);
    return () => {
      setUrl(undefined);
      revokeSoon(objectUrl);
    };
  }, [file]);
  return url;
}
