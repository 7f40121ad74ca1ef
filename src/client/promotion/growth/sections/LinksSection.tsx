/*
 * Shows each of the participant's links with its click count, a copy button and a way to open it.
 * What appears depends on the dashboard in the store: whether the user takes part, and then
 * whether any links exist.
 */
import { Card, ExternalLink } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { formatWhole } from '../formats.ts';
import type { Growth } from '../growth.ts';
import { CopyButton, Inset, LinkText, SectionHeading } from '../parts.tsx';

/**
 * Gives the external link the look of a small button while it remains a link.
 */
const OPEN_BUTTON =
  'touch-target inline-flex h-9 items-center rounded-full px-4 text-sm font-bold text-amber transition-colors hover:bg-white/7';

export function LinksSection({ growth }: { growth: Growth }) {
  // links falls back to an empty list, so its length can be read before a dashboard has loaded.
  const { participant, links = [] } = useStore(growth, (state) => state.dashboard);
  // The three conditions exclude one another. Without a participant only the hint to create a link
  // appears, even if the data held links.
  return (
    <>
      <SectionHeading title="My links">Track clicks and share the same link wherever your audience is.</SectionHeading>
      {!participant && <Inset>Use the orange invite button above to create your link.</Inset>}
      {participant && links.length === 0 && <Inset>No links have been created yet.</Inset>}
      {participant &&
        links.map(({ id, label, clicks, url, code }) => (
          <Card key={id} title={label} aside={<p className="shrink-0 text-sm text-muted tabular-nums">{formatWhole(clicks)} clicks</p>}>
            <LinkText>{url}</LinkText>
            <div className="flex items-center gap-1">
              <CopyButton growth={growth} text={url} copyKey={code} label="Copy link" />
              <ExternalLink href={url} className={OPEN_BUTTON}>
                Open
              </ExternalLink>
            </div>
          </Card>
        ))}
    </>
  );
}
