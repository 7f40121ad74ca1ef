/*
 * Edits the account's profile fields in one form and saves those that changed. What the user types
 * goes into stores outside the component, laid over the account's values at each render, so a
 * draft survives leaving the panel. Saving checks for an account and the two required fields,
 * sends the differences, then clears the draft and goes back. Four more inputs are kept in a store
 * of their own and never reach the save.
 */
import type { FormEvent } from 'react';
import { handleHint } from '#/client/common/handleHint.ts';
import { announce, type PanelProps, panelStore } from '#/client/common/settingsPanel.ts';
import { Button, DemoNote, Field } from '#/client/kit/index.ts';
import { type ProfileChanges, useAuthState } from '#/services/auth/index.ts';
import { formatHandle, notifyFailure, useStore } from '#/services/lib/index.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { bareHandle, cleanHandle } from '#/shared/handle.ts';
import { FIELD_NAMES, FIELDS, type FieldName, inputAttributes } from '../../edit/fields.ts';
import { toProfile } from '../../profile.ts';
import { saveProfile } from '../../saveProfile.ts';

/**
 * Shown when the account has no banner; the build may replace the demo picture through its
 * environment.
 */
const DEFAULT_BANNER: string = import.meta.env.VITE_DEFAULT_BANNER_URL || '/demo/lagoon.jpg';

/** These come before the inputs that are not saved, all others after them. */
const FIRST: FieldName[] = ['name', 'username', 'bio', 'category', 'website'];
/**
 * Derived by exclusion, so a field added to FIELD_NAMES shows up in the form without a change
 * here.
 */
const OTHERS = FIELD_NAMES.filter((field) => !FIRST.includes(field));

type SavedFields = Record<FieldName, string>;

/** What the user has typed over the account's values. */
const edits = panelStore<Partial<SavedFields>>({});
/** Fields that the profile does not store. */
const extras = panelStore<{ twitter?: string; instagram?: string; interests?: string; dob?: string }>({});
/**
 * Kept outside the component, so the button still shows a running save when the user leaves the
 * panel and returns.
 */
const request = panelStore({ isSaving: false });

/** Only what differs is sent: an untouched category would make a personal account a creator. */
function changesOf(form: SavedFields, saved: SavedFields): ProfileChanges {
  // The form holds the username as a formatted handle but the account stores the bare one. Without
  // bareHandle an untouched username could count as a change.
  const texts = FIELD_NAMES.map((field) => [field, (field === 'username' ? bareHandle(form.username) : form[field]).trim()] as const);
  // Texts are compared after trimming: with 'Ada' saved, ' Ada ' is dropped and 'Ada B' is sent as
  // { name: 'Ada B' }. A cleared field differs from a filled one, so it is sent as an empty text.
  return Object.fromEntries(texts.filter(([field, text]) => text !== saved[field]));
}

export default function AccountPanel({ onBack }: PanelProps) {
  const saved = toProfile(useAuthState().user ?? {});
  // The order matters: the draft comes last and wins over the account. Fields without a draft keep
  // following the account when it changes.
  const form: SavedFields = { ...saved, username: formatHandle(saved.username), ...useStore(edits, (state) => state) };
  // Interests start out as the category until the user types something else.
  const { twitter = '', instagram = '', interests = saved.category, dob = '' } = useStore(extras, (state) => state);
  const isSaving = useStore(request, (state) => state.isSaving);

  const input = (field: FieldName) => (
    <Field
      key={field}
      label={FIELDS[field].title}
      {...inputAttributes(field, saved[field])}
      {...FIELDS[field].inSettings}
      value={form[field]}
      hint={field === 'username' && handleHint(bareHandle(form.username))}
      onChange={(text) => edits.set({ [field]: field === 'username' ? formatHandle(cleanHandle(text)) : text })}
    />
  );

  async function save(event: FormEvent): Promise<void> {
    event.preventDefault();
    if (!requireAccount('Sign in to change your settings.')) return;
    // Checked on the merged form, so a saved name counts even if the user has not touched it.
    if (!form.name.trim() || !bareHandle(form.username)) return announce('Display name and username are required!', 'error');
    request.set({ isSaving: true });
    const result = await saveProfile(changesOf(form, saved));
    request.set({ isSaving: false });
    // The draft is kept on failure, so the user can try again without retyping.
    if (!result.success) return notifyFailure(result, result.error, { subject: 'settings' });
    // Cleared after success, so the inputs show the account's values again rather than a stale
    // draft.
    edits.reset();
    announce('Portfolio details saved to your Kelumi account! ✨');
    onBack();
  }

  return (
    <form onSubmit={save} className="grid grid-cols-1 gap-4">
      <figure>
        <figcaption className="mb-2 text-sm font-semibold">Cover Banner Image</figcaption>
        <img src={saved.bannerUrl || DEFAULT_BANNER} alt="" className="h-24 w-full rounded-card bg-card object-cover" />
      </figure>
      {FIRST.map(input)}
      <Field label="Twitter Account" autoCapitalize="none" value={twitter} onChange={(text) => extras.set({ twitter: text })} />
      <Field label="Instagram Handle" autoCapitalize="none" value={instagram} onChange={(text) => extras.set({ instagram: text })} />
      <Field label="Interests Keywords" value={interests} onChange={(text) => extras.set({ interests: text })} />
      {OTHERS.map(input)}
      <Field label="Date of Birth" type="date" value={dob} onChange={(text) => extras.set({ dob: text })} />
      <DemoNote>Twitter, Instagram, interests and date of birth are not saved yet.</DemoNote>
      <div className="sticky -bottom-6 -mx-5 -mb-6 border-t border-hairline bg-panel px-5 py-3">
        <Button type="submit" variant="accent" fullWidth loading={isSaving}>
          {isSaving ? 'Saving...' : 'Save Portfolio Details'}
        </Button>
      </div>
    </form>
  );
}
