/*
 * Shows the profile as a list of rows and, when a row is opened, swaps the list for an editor of
 * that one field. `editor` holds the open field with its draft and decides the title, what closing
 * does and what the Save button does. Saving passes through `saveProfileField`, which checks the
 * draft, sends it and announces the outcome. Without an open editor there is nothing left to send,
 * so Save just confirms and closes the screen. The photo, the contact row and the Pro section work
 * outside this cycle.
 */
import { Camera, Check, Copy } from 'lucide-react';
import { type ReactNode, useEffect, useEffectEvent, useId, useState } from 'react';
import { Button, cx, FullScreen, SettingRow, useBackGesture } from '#/client/kit/index.ts';
import { notify, notifyFailure, useRequest } from '#/services/lib/index.ts';
import { profileLink } from '#/services/state/appLinks.ts';
import type { AuthUser } from '#/shared/wire/auth.ts';
import { ProfileAvatar } from '../ProfileAvatar.tsx';
import { changeProfilePhoto } from '../photo.ts';
import { copyProfileLink, type Profile, withoutScheme } from '../profile.ts';
import { saveProfile } from '../saveProfile.ts';
import { evaluateCustomizationEntitlement } from './entitlement.ts';
import { FieldEditor } from './FieldEditor.tsx';
import { FIELD_NAMES, FIELDS, type FieldName } from './fields.ts';
import { ProSection } from './ProSection.tsx';

/**
 * How long the button reads "Saved" before the screen closes.
 */
const SAVED_FLASH_MS = 450;

/**
 * The fields left after the rows that are placed by hand below. A field added to `FIELDS` shows up
 * under "Others" without a change here.
 */
const OTHERS = FIELD_NAMES.filter((field) => !['name', 'username', 'bio'].includes(field));

/** Each toast replaces the last, so that an old error does not stay beside "Saved". */
const announce = (text: string, kind?: 'error') => notify(text, kind, { subject: 'profile' });

/** Sends only this field: a save has side effects, such as a new name replacing the name that the app greets the user by. */
async function saveProfileField(profile: Profile, field: FieldName, text: string): Promise<boolean> {
  // The caller has trimmed the text, so a name of blanks counts as empty too. The other fields may
  // be saved empty, which clears them.
  if (!text && (field === 'name' || field === 'username')) {
    announce(`${FIELDS[field].title} cannot be empty`, 'error');
    return false;
  }
  // Unchanged text counts as saved, so the editor closes without a request or a toast.
  if (text === profile[field]) return true;
  const result = await saveProfile({ [field]: text });
  if (result.success) announce('Saved');
  else notifyFailure(result, result.error, { subject: 'profile' });
  return result.success;
}

interface EditProfileScreenProps {
  open: boolean;
  onClose(): void;
  profile: Profile;
  user: AuthUser;
  onOpenContact(): void;
}

/** The list of the profile's fields. Each has an editor that saves it, so the list always shows what the server stores. */
export default function EditProfileScreen({ open, onClose, profile, user, onOpenContact }: EditProfileScreenProps) {
  // Ties the Save button to the form by id, since the button sits in the header, outside the form
  // element.
  const formId = useId();
  // Undefined while the list is shown. The text is the raw draft and is trimmed only on saving.
  const [editor, setEditor] = useState<{ field: FieldName; text: string }>();
  // Saving a field goes from idle to saving and back to idle. "saved" is set by pressing Save on
  // the list and starts the timer that closes the screen.
  const [state, setState] = useState<'idle' | 'saving' | 'saved'>('idle');
  const { data: entitlement } = useRequest(user.id, evaluateCustomizationEntitlement);

  // Lets the timer call the latest `onClose` without listing it as a dependency. Otherwise a
  // parent that passes a new function on each render would restart the timer each time.
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (state !== 'saved' || !open) return;
    const timer = setTimeout(() => close(), SAVED_FLASH_MS);
    // Cancels the pending close if the screen is closed sooner, so `onClose` is not called a
    // second time.
    return () => clearTimeout(timer);
  }, [state, open]);

  const save = async () => {
    if (state !== 'idle') return;
    // Each editor has already saved its own field, so the list has nothing to send.
    if (!editor) return setState('saved');
    setState('saving');
    // `editor` is the object of this render, and each keystroke creates a new one. Text typed
    // during the request therefore fails the identity check below, and the editor stays open with
    // it.
    const isSaved = await saveProfileField(profile, editor.field, editor.text.trim());
    // The user may have moved on to another field meanwhile.
    if (isSaved) setEditor((current) => (current === editor ? undefined : current));
    setState('idle');
  };

  // Opening a row copies the stored text into a fresh draft, so a draft that was abandoned earlier
  // does not come back.
  const row = (field: FieldName) => {
    const text = profile[field];
    return (
      <SettingRow
        key={field}
        label={FIELDS[field].title}
        value={text ? <span className="text-soft">{text}</span> : FIELDS[field].empty}
        onClick={() => setEditor({ field, text })}
      />
    );
  };
  const isVerified = user.emailVerified || user.phoneVerified;
  // One verified contact is enough for "Verified". A contact that is stored but unverified gives
  // "Manage", and no contact at all gives "Add".
  const contactStatus = isVerified ? 'Verified' : user.hasEmail || user.hasPhone ? 'Manage' : 'Add';

  const closeEditor = () => setEditor(undefined);
  // Going back leaves the editor first and drops its draft unsaved. The header's back button does
  // the same through `onClose` below.
  useBackGesture(open && editor !== undefined, closeEditor);
  return (
    <FullScreen
      open={open}
      back
      onClose={editor ? closeEditor : onClose}
      title={editor ? FIELDS[editor.field].title : 'Edit profile'}
      action={
        <Button
          type="submit"
          form={formId}
          variant="accent"
          size="small"
          icon={state === 'saved' ? Check : undefined}
          loading={state === 'saving'}
          className="mr-2"
        >
          {{ idle: 'Save', saving: 'Saving...', saved: 'Saved' }[state]}
        </Button>
      }
    >
      <form
        id={formId}
        className={editor && 'pt-4'}
        onSubmit={(event) => {
          // Keeps the browser from submitting the form itself and reloading the page.
          event.preventDefault();
          save();
        }}
      >
        {editor && (
          <FieldEditor key={editor.field} {...editor} saved={profile[editor.field]} onChange={(text) => setEditor({ ...editor, text })} />
        )}
      </form>
      {/* Stays mounted behind an editor, so that a recording or an upload goes on. */}
      <div hidden={editor !== undefined}>
        <button
          type="button"
          aria-label="Change photo"
          onClick={changeProfilePhoto}
          className="mx-auto mt-3 grid justify-items-center gap-2.5 rounded-card font-bold text-amber"
        >
          <span className="relative">
            <ProfileAvatar profile={profile} size={96} isOwn />
            <span className="accent absolute right-0 bottom-0 grid size-8 place-items-center rounded-full ring-3 ring-ground">
              <Camera aria-hidden size={16} />
            </span>
          </span>
          Change photo
        </button>
        <Group>
          {row('name')}
          {row('username')}
          <SettingRow
            label="Link"
            title="Copy link"
            value={withoutScheme(profileLink(profile.username))}
            endIcon={Copy}
            onClick={() => copyProfileLink(profile.username)}
          />
        </Group>
        <Group title="Basic info">{row('bio')}</Group>
        <Group title="Others">
          {OTHERS.map(row)}
          <SettingRow
            label="Contact & Security"
            value={<span className={cx('font-bold', isVerified ? 'text-green' : 'text-amber')}>{contactStatus}</span>}
            onClick={onOpenContact}
          />
        </Group>
        {entitlement?.plan && <ProSection profile={profile} entitlement={entitlement} />}
      </div>
    </FullScreen>
  );
}

const Group = ({ title, children }: { title?: string; children: ReactNode }) => (
  <section className="mt-5">
    {title && <h3 className="mb-2 px-4 text-sm font-bold text-muted">{title}</h3>}
    <div className="row-group">{children}</div>
  </section>
);
