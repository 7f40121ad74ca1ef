import { useState } from 'react';
import { fileKind, pickFiles } from '#/client/kit/index.ts';

export interface QuoteMedia {
  url: string;
  type: 'image' | 'video' | 'audio' | 'gif';
}

/** The attachment of a quote that is being written. */
export function useQuoteMedia() {
  const [media, setMedia] = useState<QuoteMedia>();
  const attach = (next?: QuoteMedia) => {
    if (media?.url.startsWith('blob:')) URL.revokeObjectURL(media.url);
    setMedia(next);
  };
  const attachFile = async (accept: string) => {
    const [file] = await pickFiles({ accept });
    if (!file) return;
    const kind = fileKind(file);
    attach({ url: URL.createObjectURL(file), type: kind === 'other' ? 'image' : kind });
  };
  /** Clears the attachment without revoking its object URL, which the published post now owns. */
  const handOver = () => setMedia(undefined);
  return { media, attach, attachFile, handOver };
}
