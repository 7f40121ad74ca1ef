/*
 * Renders a post's caption, cut to a preview with a toggle button when it is long.
 */
import { useState } from 'react';
import { truncate } from '#/services/lib/index.ts';

/**
 * Both the cut and the button depend on this limit: 110 characters show whole without a button,
 * 111 are cut and get one.
 */
const PREVIEW_LENGTH = 110;

export const shortCaption = (caption: string, limit = PREVIEW_LENGTH): string =>
  caption.length > limit ? `${truncate(caption, limit)}...` : caption;

export function CardCaption({ caption }: { caption: string }) {
  const [isExpanded, setIsExpanded] = useState(false);
  // Stays below the hook, which has to run on every render.
  if (!caption) return null;
  return (
    <p dir="auto" className="whitespace-pre-line text-soft">
      {isExpanded ? caption : shortCaption(caption)}{' '}
      {caption.length > PREVIEW_LENGTH && (
        <button
          type="button"
          aria-expanded={isExpanded}
          onClick={() => setIsExpanded(!isExpanded)}
          className="touch-target font-bold text-muted"
        >
          {isExpanded ? 'Show less' : 'Read more'}
        </button>
      )}
    </p>
  );
}
