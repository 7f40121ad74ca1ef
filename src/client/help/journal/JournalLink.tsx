import type { ComponentProps } from 'react';

interface JournalLinkProps extends Omit<ComponentProps<'a'>, 'href' | 'onClick'> {
  /** The article, or none for the listing. */
  slug?: string;
  /** Opens the target in place. Without it, the link loads the target's own page. */
  onOpen?(): void;
}

export function JournalLink({ slug = '', onOpen, children, ...rest }: JournalLinkProps) {
  const page = slug ? `/blog/${encodeURIComponent(slug)}` : '/blog';
  return (
    <a
      {...rest}
      href={onOpen ? `#${slug || 'editorial-home'}` : page}
      onClick={(event) => {
        if (!onOpen) return;
        // The fragment would add a history entry to the app.
        event.preventDefault();
        onOpen();
      }}
    >
      {children}
    </a>
  );
}
