import { useEffect, useState } from 'react';
import { timeoutSignal } from '#/services/lib/index.ts';
import type { Picture } from './builtInPictures.ts';

const TIMEOUT_MS = 10_000;

type Kind = 'gifs' | 'stickers';

interface ServiceItem {
  id?: string;
  slug?: string;
  title?: string;
  images?: Partial<Record<'fixed_height' | 'original' | 'downsized', { url?: string }>>;
}

/** The search text, or else the words of the chip. Empty asks for what is trending. */
export const gifQuery = (search: string, chip: string): string =>
  search.trim() || (chip === 'All' ? '' : chip.replace(/[^A-Za-z0-9 ]/g, '').trim());

/** Resolves to an empty list on any failure, and without a request when the service is not configured. */
export async function searchPictures(kind: Kind, query: string): Promise<Picture[]> {
  const { VITE_GIF_SERVICE_ORIGIN: origin, VITE_GIF_SERVICE_KEY: key } = import.meta.env;
  if (!origin || !key) return [];
  const search = query ? `&q=${encodeURIComponent(query)}` : '';
  const path = `/v1/${kind}/${query ? 'search' : 'trending'}?api_key=${encodeURIComponent(key)}${search}&limit=${kind === 'gifs' ? 60 : 48}&rating=g`;
  try {
    const response = await fetch(origin + path, { credentials: 'omit', signal: timeoutSignal(TIMEOUT_MS) });
    const { data }: { data: ServiceItem[] } = await response.json();
    return data.flatMap(({ id, slug, title, images }) => {
      const url = images?.fixed_height?.url || images?.original?.url || images?.downsized?.url;
      return url ? { id: id || slug || url, title: title || (kind === 'gifs' ? 'GIF' : 'Sticker'), url } : [];
    });
  } catch {
    return [];
  }
}

/** While a request is pending, `results` are those of the previous query. */
export function usePictureSearch(kind: Kind, query: string) {
  const [found, setFound] = useState<{ query?: string; results: Picture[] }>({ results: [] });
  useEffect(() => {
    let isCurrent = true;
    searchPictures(kind, query).then((results) => isCurrent && setFound({ query, results }));
    return () => {
      isCurrent = false;
    };
  }, [kind, query]);
  return { results: found.results, isLoading: found.query !== query };
}
