import type { FieldProps } from '#/client/kit/index.ts';
import type { Profile } from '../profile.ts';

interface EditorField {
  title: string;
  /** A longer text that is already stored stays as it is. */
  limit: number;
  /** Listed instead of an empty value. */
  empty: string;
  placeholder: string;
  help: string;
  input?: Partial<FieldProps>;
  /** What differs in the form of the settings drawer. */
  inSettings?: Partial<FieldProps>;
}

const HANDLE_OR_URL = { autoCapitalize: 'none', spellCheck: false };

const fields = {
  name: {
    title: 'Name',
    limit: 30,
    empty: 'Add name',
    placeholder: 'Enter name',
    help: 'Your display name on your Kelumi profile.',
    inSettings: { label: 'Display Name', autoComplete: 'name' },
  },
  username: {
    title: 'Username',
    limit: 24,
    empty: 'Add username',
    placeholder: 'username',
    help: 'Handles can contain only letters, numbers, and underscores.',
    input: HANDLE_OR_URL,
  },
  bio: {
    title: 'Bio',
    limit: 150,
    empty: 'Add a bio to your profile',
    placeholder: 'Add a bio to your profile',
    help: 'Tell the community about yourself.',
    input: { rows: 5 },
    inSettings: { label: 'Bio / Slogan', rows: 3 },
  },
  location: {
    title: 'Location',
    limit: 40,
    empty: 'Add location',
    placeholder: 'e.g. Lagos, Nigeria',
    help: 'City, country or region.',
    inSettings: { label: 'Country', placeholder: 'Lagos, NG' },
  },
  website: {
    title: 'Website',
    limit: 100,
    empty: 'Add website',
    placeholder: 'https://...',
    help: 'Add your external website link.',
    input: { ...HANDLE_OR_URL, inputMode: 'url' },
    inSettings: { label: 'Website URL' },
  },
  category: {
    title: 'Category',
    limit: 30,
    empty: 'Select category',
    placeholder: 'e.g. Musician, Artist, 3D Designer',
    help: '',
    inSettings: { label: 'Profession', placeholder: 'Creator' },
  },
} satisfies { [Name in keyof Profile]?: EditorField };

export type FieldName = keyof typeof fields;

/** The texts that a user can edit, on the profile page and in the settings. */
export const FIELDS: Record<FieldName, EditorField> = fields;
export const FIELD_NAMES = Object.keys(fields) as FieldName[];

/** The attributes of a field's input in both editors. */
export const inputAttributes = (field: FieldName, saved: string): Partial<FieldProps> => ({
  ...FIELDS[field].input,
  // `cleanHandle` cuts a handle after it has dropped other characters.
  maxLength: field === 'username' ? undefined : Math.max(FIELDS[field].limit, saved.length),
});
