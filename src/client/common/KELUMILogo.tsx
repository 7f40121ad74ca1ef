/*
 * Renders the logo as a round image of a fixed size. It starts with the inlined picture and moves
 * through the list of sources each time one fails to load.
 */
import { useState } from 'react';
import { cx } from '#/client/kit/index.ts';
import { LOGO_URL } from '#/shared/logo.ts';

/** Inlined, so that the logo shows without a request. */
export const LOGO_DATA_URL = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 44 44"><linearGradient id="g" x2="1" y2="1"><stop stop-color="#ffae00"/><stop offset="1" stop-color="#ff4d00"/></linearGradient><path fill="url(#g)" d="M0 0h44v44H0z"/><path d="M14 10v24M15 23l14-13M18 20.5L30 34" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/></svg>',
)}`;

/** Tried in order until one loads. */
const SOURCES = [LOGO_DATA_URL, LOGO_URL, '/kelumi_logo.png'];

interface KELUMILogoProps {
  size?: number;
  alt?: string;
  className?: string;
}

export function KELUMILogo({ size = 40, alt = 'KELUMI Logo', className = '' }: KELUMILogoProps) {
  // An index into `SOURCES`. Each load error adds one, up to the last index: 0, 1, 2 and then 2
  // again. Setting the same index changes nothing, so a failing last picture does not cause
  // endless retries.
  const [source, setSource] = useState(0);
  return (
    <span className={cx('inline-block shrink-0', className)} style={{ width: size, height: size }}>
      <img
        src={SOURCES[source]}
        alt={alt}
        width={size}
        height={size}
        loading="eager"
        decoding="sync"
        draggable={false}
        onError={() => setSource((failed) => Math.min(failed + 1, SOURCES.length - 1))}
        className="size-full rounded-full object-cover"
      />
    </span>
  );
}
