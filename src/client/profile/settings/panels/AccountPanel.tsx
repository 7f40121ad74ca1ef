import type { FormEvent } from 'react';
import { announce, type PanelProps, panelStore } from '#/client/common/settingsPanel.ts';
import { Button, DemoNote, Field } from '#/client/kit/index.ts';
import { type ProfileChanges, useAuthState } from '#/services/auth/index.ts';
import { formatHandle, notifyFailure, useStore } from '#/services/lib/index.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import { bareHandle, handleProblem } from '#/shared/handle.ts';
import { type Profile, toProfile } from '../../profile.ts';
import { saveProfile } from '../../saveProfile.ts';

const DEFAULT_BANNER: string = import.meta.env.VITE_DEFAULT_BANNER_URL || '/demo/lagoon.jpg';

type SavedFields = Pick<Profile, 'name' | 'username' | 'bio' | 'category' | 'website' | 'location'>;

/** What the user has typed over the account's values. */
const edits = panelStore<Partial<SavedFields>>({});
/** Fields that the profile does not store. */
const extras = panelStore<{ twitter?: string; instagram?: string; interests?: string; dob?: string }>({});
const request = panelStore({ isSaving: false });

/** Only what differs is sent: an untouched category would make a personal account a creator. */
function changesOf(form: SavedFields, saved: SavedFields): ProfileChanges {
  const fields = { ...form, username: bareHandle(form.username) };
  const trimmed = Object.entries(fields).map(([field, text]) => [field, text.trim()]);
  return Object.fromEntries(trimmed.filter(([field, text]) => text !== saved[field as keyof SavedFields]));
}

export default function AccountPanel({ onBack }: PanelProps) {
  const { bannerUrl, name, username, bio, category, website, location } = toProfile(useAuthState().user ?? {});
  const saved: SavedFields = { name, username, bio, category, website, location };
  const form = { ...saved, username: formatHandle(saved.username), ...useStore(edits, (state) => state) };
  const { twitter = '', instagram = '', interests = saved.category, dob = '' } = useStore(extras, (state) => state);
  const isSaving = useStore(request, (state) => state.isSaving);

  const bind = (field: keyof SavedFields) => ({ value: form[field], onChange: (text: string) => edits.set({ [field]: text }) });

  async function save(event: FormEvent): Promise<void> {
    event.preventDefault();
    if (!requireAccount()) return;
    if (!form.name.trim() || !bareHandle(form.username)) return announce('Display name and username are required!', 'error');
    // The field says so too, but may be scrolled out of view.
    const problem = handleProblem(form.username, saved.username);
    if (problem) return announce(problem, 'error');
    request.set({ isSaving: true });
    const result = await saveProfile(changesOf(form, saved));
    request.set({ isSaving: false });
    if (!result.success) return notifyFailure(result, result.error, { subject: 'settings' });
    edits.reset();
    announce('Portfolio details saved to your Kelumi account! ✨');
    onBack();
  }

  return (
    <form onSubmit={save} className="grid grid-cols-1 gap-4">
      <figure>
        <figcaption className="mb-2 text-sm font-semibold">Cover Banner Image</figcaption>
        <img src={bannerUrl || DEFAULT_BANNER} alt="" className="h-24 w-full rounded-card bg-card object-cover" />
      </figure>
      <Field label="Display Name" autoComplete="name" {...bind('name')} />
      <Field
        label="Username"
        autoCapitalize="none"
        spellCheck={false}
        error={form.username && handleProblem(form.username, saved.username)}
        {...bind('username')}
      />
      <Field label="Bio / Slogan" rows={3} {...bind('bio')} />
      <Field label="Profession" placeholder="Creator" {...bind('category')} />
      <Field label="Website URL" inputMode="url" autoCapitalize="none" {...bind('website')} />
      <Field label="Twitter Account" autoCapitalize="none" value={twitter} onChange={(text) => extras.set({ twitter: text })} />
      <Field label="Instagram Handle" autoCapitalize="none" value={instagram} onChange={(text) => extras.set({ instagram: text })} />
      <Field label="Interests Keywords" value={interests} onChange={(text) => extras.set({ interests: text })} />
      <Field label="Country" placeholder="Lagos, NG" {...bind('location')} />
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
