/*
 * Lays out the gallery: Section puts a heading over a grid of spaced blocks, and Row wraps small
 * items side by side within one.
 */
import type { ReactNode } from 'react';

export function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="border-t border-hairline py-7">
      <h2 className="mb-4 text-xs font-bold tracking-widest text-muted uppercase">{title}</h2>
      <div className="grid gap-5">{children}</div>
    </section>
  );
}

export function Row({ children }: { children: ReactNode }) {
  return <div className="flex flex-wrap items-center gap-3">{children}</div>;
}
