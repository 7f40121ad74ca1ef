import { Chips, Field } from '#/client/kit/index.ts';
import { profileLink } from '#/services/state/appLinks.ts';
import { withoutScheme } from '../profile.ts';

export const FIELDS = {
  name: { title: 'Name', limit: 30, empty: 'Add name', placeholder: 'Enter name', help: 'Your display name on your Kelumi profile.' },
  username: {
    title: 'Username',
    limit: 24,
    empty: 'Add username',
    placeholder: 'username',
    help: 'Handles can contain only letters, numbers, and underscores.',
  },
  bio: {
    title: 'Bio',
    limit: 150,
    empty: 'Add a bio to your profile',
    placeholder: 'Add a bio to your profile',
    help: 'Tell the community about yourself.',
  },
  location: { title: 'Location', limit: 40, empty: 'Add location', placeholder: 'e.g. Lagos, Nigeria', help: 'City, country or region.' },
  website: { title: 'Website', limit: 100, empty: 'Add website', placeholder: 'https://...', help: 'Add your external website link.' },
  category: { title: 'Category', limit: 30, empty: 'Select category', placeholder: 'e.g. Musician, Artist, 3D Designer', help: '' },
};

export type FieldName = keyof typeof FIELDS;

const PROFILE_CATEGORY_SUGGESTIONS = [
  'Musician',
  'Comedian',
  'Artist',
  'Fashion',
  'Tech',
  'Dance',
  'Gaming',
  'Food',
  'Fitness',
  'Education',
  'Film & Visuals',
  'Design',
].map((label) => ({ value: label, label }));

interface FieldEditorProps {
  field: FieldName;
  text: string;
  error?: string;
  onChange(text: string): void;
}

export function FieldEditor({ field, text, error, onChange }: FieldEditorProps) {
  const { title, limit, placeholder, help } = FIELDS[field];
  const isHandle = field === 'username';
  const hint = help && (
    <span className="flex justify-between gap-4">
      <span className="min-w-0">
        {isHandle && <span className="mb-1 block truncate font-semibold text-soft">{withoutScheme(profileLink(text))}</span>}
        {help}
      </span>
      <span className="shrink-0 tabular-nums">
        {text.length}/{limit}
      </span>
    </span>
  );
  return (
    <>
      <Field
        label={title}
        labelHidden
        autoFocus={field !== 'category'}
        autoComplete="off"
        {...((isHandle || field === 'website') && { autoCapitalize: 'none', spellCheck: false })}
        inputMode={field === 'website' ? 'url' : undefined}
        rows={field === 'bio' ? 5 : undefined}
        // A handle that is too long gets an error instead, because cutting it would make another one.
        maxLength={isHandle ? undefined : limit}
        error={error}
        placeholder={placeholder}
        start={isHandle && <span className="-mr-2 font-bold text-muted">@</span>}
        value={text}
        onChange={onChange}
        hint={hint}
      />
      {field === 'category' && (
        <Chips
          label="Suggested categories"
          options={PROFILE_CATEGORY_SUGGESTIONS}
          value={text}
          onChange={onChange}
          variant="accent"
          wrap
          className="mt-5"
        />
      )}
    </>
  );
}
