/*
 * A titled section with an optional tag and subtitle above its content. The growth and overview
 * tabs use the kit's `Card` instead, which takes `text` rather than `subtitle`.
 */
import type { ReactNode } from 'react';
import { Tag } from '#/client/kit/index.ts';

interface CardProps {
  title: string;
  /**
   * An empty string counts as absent, for `tag` too.
   */
  subtitle?: string;
  /** A short label at the end of the title's line. */
  tag?: string;
  children: ReactNode;
}

export function Card({ title, subtitle, tag, children }: CardProps) {
  return (
    <section className="rounded-media bg-panel p-4 ring-1 ring-hairline ring-inset">
      <div className="flex items-center justify-between gap-3">
        <h3 className="text-lg font-extrabold text-white">{title}</h3>
        {tag && <Tag>{tag}</Tag>}
      </div>
      {subtitle && <p className="mt-0.5 text-sm text-muted">{subtitle}</p>}
      <div className="mt-3">{children}</div>
    </section>
  );
}
