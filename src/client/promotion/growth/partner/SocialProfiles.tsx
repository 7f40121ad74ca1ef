/*
 * Edits the profile rows held in the growth store. Each change builds a new array, and the rows
 * are found by object identity, so a handler has to be given the row object from the list that was
 * rendered. The remove button appears from two rows on and the add button disappears at the
 * maximum, which keeps edits made here within those limits.
 */
import { Plus, Trash2 } from 'lucide-react';
import { Button, Field, IconButton, Select } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { Growth, SocialProfile } from '../growth.ts';

/**
 * The limit is enforced by hiding the add button; add itself does not check it.
 */
const MAX_PROFILES = 8;

/**
 * Value and label are the same, so the name shown in the list is also the platform that goes into
 * the application.
 */
const PLATFORMS = ['Instagram', 'TikTok', 'YouTube', 'Facebook', 'X', 'WhatsApp community', 'Telegram', 'Other'].map((name) => ({
  value: name,
  label: name,
}));

/** The list of profiles and communities in the partner application. */
export function SocialProfiles({ growth }: { growth: Growth }) {
  const profiles = useStore(growth, (state) => state.profiles);

  // Just the matching row is copied; the others keep their identity. The copy keeps its key, so
  // React keeps the same inputs mounted and the focus stays put while typing.
  const change = (changed: SocialProfile, fields: Partial<SocialProfile>) =>
    growth.set({ profiles: profiles.map((profile) => (profile === changed ? { ...profile, ...fields } : profile)) });
  // The button for this is rendered only while there is more than one row, so at least one row
  // remains. add depends on that, because Math.max without arguments gives -Infinity.
  const remove = (removed: SocialProfile) => growth.set({ profiles: profiles.filter((profile) => profile !== removed) });

  function add(): void {
    // One above the highest key in use, not the row count. After removing the middle of rows 0, 1
    // and 2, the keys are 0 and 2: the count would give 2 again, a duplicate, while this gives 3.
    const key = Math.max(...profiles.map((profile) => profile.key)) + 1;
    // The platform given to a new row has to be one of PLATFORMS, or the select would have no
    // matching option.
    growth.set({ profiles: [...profiles, { key, platform: 'TikTok', url: '', audienceSize: '' }] });
  }

  return (
    <fieldset className="flex flex-col gap-3">
      <legend className="contents">
        <span className="flex items-baseline justify-between gap-3 text-sm">
          <span className="font-bold text-white">Social profiles and audience size</span>
          <span className="shrink-0 text-muted">
            {profiles.length}/{MAX_PROFILES} profiles
          </span>
        </span>
      </legend>
      {profiles.map((profile) => (
        <div key={profile.key} className="flex flex-col gap-3 rounded-media bg-white/4 p-3">
          <div className="grid grid-cols-2 items-end gap-3 large-text:grid-cols-1">
            <Select label="Platform" options={PLATFORMS} value={profile.platform} onChange={(platform) => change(profile, { platform })} />
            <Field
              label="Followers / members"
              type="number"
              inputMode="numeric"
              min={0}
              max={1_000_000_000}
              placeholder="e.g. 12500"
              value={profile.audienceSize}
              onChange={(audienceSize) => change(profile, { audienceSize })}
            />
          </div>
          <div className="flex items-center gap-1">
            <Field
              label="Profile or community link"
              labelHidden
              type="url"
              placeholder="https://profile-or-community-link"
              value={profile.url}
              onChange={(url) => change(profile, { url })}
              className="min-w-0 flex-1"
            />
            {profiles.length > 1 && (
              <IconButton label="Remove profile" icon={Trash2} iconSize={19} variant="faint" onClick={() => remove(profile)} />
            )}
          </div>
        </div>
      ))}
      {profiles.length < MAX_PROFILES && (
        <Button icon={Plus} onClick={add}>
          Add another profile
        </Button>
      )}
    </fieldset>
  );
}
