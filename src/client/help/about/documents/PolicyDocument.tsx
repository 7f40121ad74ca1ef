/*
 * Lays out one policy from its data: the header, a card per section, an optional closing card and
 * a button. The text inside the cards is drawn by `Blocks`, while this component adds the
 * headings, the numbers and the legal look.
 */
import './documents.css';
import { Button, cx } from '#/client/kit/index.ts';
import { Blocks } from './Blocks.tsx';
import { CARD, DocumentHeader, IconTile } from './parts.tsx';
import type { Policy } from './policy.ts';

export function PolicyDocument({ policy }: { policy: Policy }) {
  // Section numbers come from the order in `sections`, starting at 1, so inserting a section
  // renumbers those after it. The titles are React keys and must differ within a policy.
  const { badge, title, subtitle, introduction, scope, legal, numbered, sections, closing, button } = policy;
  // React would write `data-legal="false"` for false, and the styles ask just whether the
  // attribute exists. Undefined leaves it out.
  return (
    <article data-policy aria-label={title} data-legal={legal || undefined} className="grid grid-cols-1 gap-3 leading-relaxed text-pretty">
      <DocumentHeader badge={badge} title={title} subtitle={subtitle}>
        <p>{introduction}</p>
        {!legal && <hr className="w-12 border-raised" />}
        <p className="text-sm text-muted">{scope}</p>
      </DocumentHeader>

      {sections.map(({ title: heading, icon, tone, urgent, blocks }, index) => (
        <section key={heading} className={cx(CARD, urgent && 'urgent-card ring-2 ring-red ring-inset')}>
          <div className="mb-4 flex items-center gap-3 large-text:flex-wrap">
            {icon && <IconTile icon={icon} tone={tone} />}
            <h4 className="min-w-0 text-lg font-extrabold text-balance text-white in-data-legal:text-base in-data-legal:tracking-wide in-data-legal:uppercase">
              {numbered && `${index + 1}. `}
              {heading}
            </h4>
          </div>
          <Blocks blocks={blocks} />
        </section>
      ))}

      {closing && (
        <section className={cx(CARD, 'py-7 text-center text-pretty')}>
          <h4 className="mb-3 text-lg font-extrabold text-amber">{closing.title}</h4>
          <Blocks blocks={closing.blocks} />
        </section>
      )}
      <Button variant="accent" icon={button.icon} fullWidth onClick={button.onClick} className="mt-1 px-4! text-sm! whitespace-normal!">
        {button.label}
      </Button>
    </article>
  );
}
