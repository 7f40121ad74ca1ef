/*
 * Shows one partner application with the buttons to decide on it. A pending one can be approved or
 * rejected, an approved one can have its access revoked, and a rejected one has no buttons. Each
 * decision reloads the list, so the card changes through its new row and keeps no state of its
 * own.
 */
import { Button, ExternalLink } from '#/client/kit/index.ts';
import type { GrowthApplicationRow } from '#/services/growthService.ts';
import { formatHandle, useStore } from '#/services/lib/index.ts';
import { formatGrowthDate } from '../formats.ts';
import type { Growth } from '../growth.ts';
import { Status } from '../parts.tsx';
import { reviewGrowthApplication, submittedProfiles } from './applications.ts';

export function ApplicationCard({ growth, row }: { growth: Growth; row: GrowthApplicationRow }) {
  // The flag belongs to the whole dashboard, so one running action disables the buttons on all the
  // cards.
  const isBusy = useStore(growth, (state) => state.isBusy);
  // Empty when the stored text is not a JSON array, and then the list of links is left out.
  const profiles = submittedProfiles(row);
  // The negative tab index lets the article take focus from code. After a decision the pressed
  // button may be gone, and the dashboard then moves the focus to this card.
  return (
    <article aria-label={row.display_name} tabIndex={-1} className="rounded-media bg-white/4 p-4 text-sm outline-none wrap-anywhere">
      <h4 className="text-base font-bold text-white">
        {row.display_name} <span className="font-medium text-muted">{formatHandle(row.username)}</span>
      </h4>
      <p className="mt-1 text-soft">
        Audience: {row.audience_size_band || 'Not specified'} · Estimated creators: {row.creator_onboarding_estimate}
      </p>
      <p className="text-muted">
        Submitted {formatGrowthDate(row.created_at)} · <Status>{row.status}</Status>
      </p>
      {profiles.length > 0 && (
        <ul className="mt-2 flex flex-col gap-1">
          {profiles.map(({ id, platform, url }) => (
            <li key={id}>
              <ExternalLink href={url}>{platform} · Open profile</ExternalLink>
            </li>
          ))}
        </ul>
      )}
      {row.notes && <p className="mt-2 whitespace-pre-wrap text-soft">{row.notes}</p>}
      {row.status !== 'rejected' && (
        <div className="mt-3 flex gap-2">
          {row.status === 'pending' && (
            <Button variant="accent" size="small" disabled={isBusy} onClick={() => reviewGrowthApplication(growth, row.id, 'approve')}>
              Approve
            </Button>
          )}
          <Button variant="danger" size="small" disabled={isBusy} onClick={() => reviewGrowthApplication(growth, row.id, 'reject')}>
            {row.status === 'approved' ? 'Revoke access' : 'Reject'}
          </Button>
        </div>
      )}
    </article>
  );
}
