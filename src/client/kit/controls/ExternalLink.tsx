import type { ComponentProps } from 'react';
import { httpUrl } from '#/services/lib/parseUrl.ts';

interface ExternalLinkProps extends Omit<ComponentProps<'a'>, 'href' | 'target' | 'rel'> {
  /** May be untrusted. */
  href: string | null | undefined;
  /** Replaces the default link style. */
  className?: string;
}

const LINK = 'font-semibold text-amber underline decoration-amber/40 underline-offset-3 transition-colors hover:decoration-amber';

/** Opens an http or https URL in a new tab. For any other `href` it renders its children as plain text. */
export function ExternalLink({ href, className = LINK, children, ...rest }: ExternalLinkProps) {
  const url = httpUrl(href);
  if (!url) return <span>{children}</span>;
  return (
    <a {...rest} href={url} target="_blank" rel="noopener noreferrer" className={className}>
      {children}
    </a>
  );
}
