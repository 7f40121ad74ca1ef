/*
 * Supplies the shared look of the policy documents: a centred header card, and a round icon tile
 * that takes its text and background colours from one table keyed by tone.
 */
import type { ReactNode } from 'react';
import { cx, type Icon, Tag } from '#/client/kit/index.ts';
import type { Tone } from './policy.ts';

export const CARD = 'rounded-media bg-card p-5';

/**
 * Record<Tone, ...> demands an entry for each tone, so a tone added to the Tone type fails to
 * compile until it has colours here. The class names stand whole because Tailwind finds them by
 * scanning the source. A name joined from pieces at run time would get no styles.
 */
export const TONES: Record<Tone, { text: string; surface: string }> = {
  accent: { text: 'text-amber', surface: 'bg-amber/10' },
  success: { text: 'text-green', surface: 'bg-green/10' },
  danger: { text: 'text-red-soft', surface: 'bg-red/10' },
};

interface DocumentHeaderProps {
  badge: string;
  title: string;
  subtitle: string;
  children: ReactNode;
}

export const DocumentHeader = ({ badge, title, subtitle, children }: DocumentHeaderProps) => (
  <header className={cx(CARD, 'glow grid justify-items-center gap-3 py-7 text-center text-balance')}>
    <Tag>{badge}</Tag>
    <div>
      <h3 className="text-2xl font-extrabold text-white">{title}</h3>
      <p className="mt-1 text-sm font-bold text-amber">{subtitle}</p>
    </div>
    {children}
  </header>
);

/**
 * The prop is renamed to IconComponent because JSX takes a lower-case tag for an HTML element.
 * Without a tone the lookup uses 'accent', which gives 'text-amber' on 'bg-amber/10'. The icon is
 * hidden from screen readers, so its meaning must also be in the text beside it. shrink-0 keeps
 * the circle round when a long text competes for the width.
 */
export const IconTile = ({ icon: IconComponent, tone = 'accent' }: { icon: Icon; tone?: Tone }) => (
  <span className={cx('grid size-9 shrink-0 place-items-center rounded-full', TONES[tone].text, TONES[tone].surface)}>
    <IconComponent aria-hidden size={18} />
  </span>
);
