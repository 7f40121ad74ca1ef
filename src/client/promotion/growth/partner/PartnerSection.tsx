/*
 * Renders the partner application form, with the inputs controlled by the growth store instead of
 * local state. Each edit writes a new applicant object to the store, the profile rows are edited
 * by SocialProfiles, and submitting hands the whole store to submitGrowthApplication. That
 * function reads the current values itself, so the form passes no data along. An application
 * already on the dashboard is shown above the form, and its status also decides whether the button
 * is enabled.
 */
import type { FormEvent } from 'react';
import { Button, Card, DemoNote, Field } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { formatGrowthDate } from '../formats.ts';
import type { Growth } from '../growth.ts';
import { Inset, SectionHeading, Status } from '../parts.tsx';
import { SocialProfiles } from './SocialProfiles.tsx';
import { submitGrowthApplication } from './submitGrowthApplication.ts';

/** Stays visible above the bottom bar while the form is longer than the screen. */
function SubmitButton({ growth }: { growth: Growth }) {
  // The approval state is derived from the dashboard, so the dashboard reload after a submission
  // is what updates the button. Without an application the comparison is simply false.
  const { isBusy, isNotOffered, isApproved } = useStore(growth, ({ isBusy, isNotOffered, dashboard }) => ({
    isBusy,
    isNotOffered,
    isApproved: dashboard.application?.status === 'approved',
  }));
  // The idle label changes for approval alone. When the programme is not offered, the button is
  // disabled but keeps "Submit application", and the note at the top of the section gives the
  // reason.
  const idleLabel = isApproved ? 'Application approved' : 'Submit application';
  return (
    <div className="sticky bottom-[calc(env(safe-area-inset-bottom)+3.625rem+var(--bottom-stack,0px))] -mx-3.5 bg-card px-3.5 py-2">
      <Button type="submit" variant="accent" size="large" fullWidth loading={isBusy} disabled={isApproved || isNotOffered}>
        {isBusy ? 'Submitting…' : idleLabel}
      </Button>
    </div>
  );
}

export function PartnerSection({ growth }: { growth: Growth }) {
  // The applicant fields live in the store, so what was typed survives when another section is
  // shown and this one unmounts.
  const { application, applicant, isNotOffered } = useStore(growth, ({ dashboard, applicant, isNotOffered }) => ({
    application: dashboard.application,
    applicant,
    isNotOffered,
  }));
  // The other applicant fields have to be spread in here, because set receives applicant as one
  // whole value. Passing { country: 'NG' } alone as the applicant would drop creators, language
  // and notes.
  const change = (fields: Partial<typeof applicant>) => growth.set({ applicant: { ...applicant, ...fields } });

  // preventDefault stops the browser from submitting the form itself, which would reload the page
  // and lose the store. The promise is not awaited, since progress and errors reach the page
  // through the store.
  function submit(event: FormEvent): void {
    event.preventDefault();
    submitGrowthApplication(growth);
  }

  // The creators value stays a string while it is being edited, so the field can be empty;
  // applicationBody turns it into a number on submission. The country code is upper-cased on each
  // change, so typing "ng" shows "NG".
  return (
    <>
      <SectionHeading title="Growth Partner application">
        Tell us where you reach people today. Show us how you can help more creators discover Kelumi.
      </SectionHeading>
      {isNotOffered && <DemoNote>The programme has not started yet, so applications cannot be submitted.</DemoNote>}
      {application && (
        <Inset title="Application status">
          <Status>{application.status}</Status>
          <span className="block text-xs text-muted">Submitted {formatGrowthDate(application.created_at)}</span>
        </Inset>
      )}
      <Card label="Growth Partner application">
        <form onSubmit={submit} className="flex flex-col gap-4 [&_:is(input,select,textarea,button)]:scroll-mb-20">
          <SocialProfiles growth={growth} />
          <Field
            label="Creators you can onboard"
            type="number"
            inputMode="numeric"
            min={0}
            max={1_000_000}
            value={applicant.creators}
            onChange={(creators) => change({ creators })}
          />
          <div className="grid grid-cols-2 gap-3 large-text:grid-cols-1">
            <Field
              label="Country code"
              maxLength={2}
              autoCapitalize="characters"
              value={applicant.country}
              onChange={(country) => change({ country: country.toUpperCase() })}
            />
            <Field
              label="Language code"
              maxLength={12}
              autoCapitalize="none"
              value={applicant.language}
              onChange={(language) => change({ language })}
            />
          </div>
          <Field
            label="Additional context (optional)"
            rows={3}
            maxLength={500}
            placeholder="Creator communities you can reach, campaign experience, or your approach…"
            value={applicant.notes}
            onChange={(notes) => change({ notes })}
          />
          <SubmitButton growth={growth} />
          <p className="text-xs text-muted">
            Please give accurate information. Audience sizes are self-reported and may be verified. Approved partners can then start earning
            from qualifying activity.
          </p>
        </form>
      </Card>
    </>
  );
}
