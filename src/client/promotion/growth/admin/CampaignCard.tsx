/*
 * Edits the campaign's status and its start and end times, and saves them. Input goes straight
 * into the shared store, so the save action reads it from there and takes no values from the form
 * element. Times stay local texts while being edited and become epoch milliseconds only on saving,
 * with an empty one sent as null.
 */
import type { FormEvent } from 'react';
import { Button, Card, Field, Select } from '#/client/kit/index.ts';
import type { CampaignStatus } from '#/services/growthService.ts';
import { useStore } from '#/services/lib/index.ts';
import { titleCase } from '../formats.ts';
import type { CampaignForm, Growth } from '../growth.ts';
import { saveGrowthCampaign } from './saveGrowthCampaign.ts';

/**
 * The type check rejects a value that is not a campaign status, but does not notice one missing
 * from the list.
 */
const STATUSES = (['draft', 'scheduled', 'active', 'paused', 'settling', 'closed'] satisfies CampaignStatus[]).map((value) => ({
  value,
  label: titleCase(value),
}));

export function CampaignCard({ growth }: { growth: Growth }) {
  const { campaignForm: form, isBusy } = useStore(growth, ({ campaignForm, isBusy }) => ({ campaignForm, isBusy }));
  // Merges the changed field into the whole form, because the store holds the form as one object.
  // Changing the status to "active" thus keeps both times.
  const change = (fields: Partial<CampaignForm>) => growth.set({ campaignForm: { ...form, ...fields } });

  function save(event: FormEvent): void {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    saveGrowthCampaign(growth);
  }

  return (
    <Card
      title="Campaign administration"
      text="Configure the campaign window and review Growth Partner applications. Activating the campaign makes attribution and eligible commissions available."
    >
      {/* The browser refuses a date without a time, whose value would be empty. */}
      <form onSubmit={save} className="flex flex-col gap-4">
        <Select label="Campaign status" options={STATUSES} value={form.status} onChange={(status) => change({ status })} />
        <Field label="Start date and time" type="datetime-local" value={form.startsAt} onChange={(startsAt) => change({ startsAt })} />
        <Field label="End date and time" type="datetime-local" value={form.endsAt} onChange={(endsAt) => change({ endsAt })} />
        <p className="text-xs text-muted">
          Campaign duration is limited to 93 days. Activate only when the start time has arrived and the end time is in the future. Once the
          campaign enters settlement, new participation stops.
        </p>
        <Button type="submit" variant="accent" fullWidth loading={isBusy}>
          {isBusy ? 'Saving…' : 'Save campaign settings'}
        </Button>
      </form>
    </Card>
  );
}
