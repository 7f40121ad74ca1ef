interface ProfileRow {
  /** Its column in the `users` table. Requests may use either name. */
  column: string;
  /** Text unless set. Media may be a `data:` URL, and a list is stored as JSON. */
  kind?: 'media' | 'list' | 'number';
  maxLength?: number;
  /** Other people may see it. */
  isPublic?: true;
  /** Changing it needs Creator Pro or Elite. */
  needsPlan?: true;
  /** Stored instead of an empty value. */
  default?: string;
  /** Sent instead of an empty value, but not stored. */
  fallback?: string;
  /** A cleared value is stored as such, which differs from one that was never set. */
  keepsEmpty?: true;
}

/**
 * The fields of a profile. What the API accepts, stores and returns, what other people see and what the client's cards show all
 * follow from this table. The texts are sent with every post and in every list of users, so they are kept short.
 */
export const PROFILE_FIELDS = {
  /** YYYY-MM-DD */
  birthDate: { column: 'birth_date' },
  gender: { column: 'gender' },
  handedness: { column: 'handedness', default: 'right' },
  callName: { column: 'first_name', maxLength: 80, fallback: '' },
  // May be an inline image, but slows every read of the row.
  avatar: { column: 'avatar_url', kind: 'media', maxLength: 500_000, isPublic: true },
  bannerUrl: { column: 'banner_url', kind: 'media', isPublic: true, needsPlan: true },
  videoAvatarUrl: { column: 'video_avatar_url', kind: 'media', maxLength: 2048, isPublic: true, needsPlan: true },
  headerVideoUrl: { column: 'header_video_url', kind: 'media', isPublic: true, needsPlan: true },
  audioIntroUrl: { column: 'audio_intro_url', kind: 'media', isPublic: true, needsPlan: true },
  /** Seconds. */
  audioIntroDuration: { column: 'audio_intro_duration', kind: 'number', isPublic: true, needsPlan: true },
  themePreset: { column: 'theme_preset', maxLength: 300, isPublic: true, needsPlan: true, default: 'default' },
  buttonStyle: { column: 'button_style', maxLength: 300, isPublic: true, needsPlan: true, default: 'solid' },
  category: { column: 'category', maxLength: 300, isPublic: true, fallback: '' },
  bio: { column: 'bio', maxLength: 2000, isPublic: true, fallback: '', keepsEmpty: true },
  location: { column: 'location', maxLength: 300, isPublic: true, fallback: 'Lagos, Nigeria', keepsEmpty: true },
  website: { column: 'website', maxLength: 300, isPublic: true },
  accountType: { column: 'account_type', maxLength: 300, isPublic: true, default: 'personal' },
  statusVibe: { column: 'mood', maxLength: 300, fallback: 'Just joined...' },
  interests: { column: 'interests', kind: 'list', maxLength: 2000 },
  futureDirection: { column: 'future_direction', kind: 'list', maxLength: 2000 },
  creatorInterests: { column: 'creator_interests', kind: 'list', maxLength: 2000 },
} as const satisfies Record<string, ProfileRow>;

type Fields = typeof PROFILE_FIELDS;
export type ProfileFieldName = keyof Fields;
type PublicFieldName = { [Name in ProfileFieldName]: Fields[Name] extends { isPublic: true } ? Name : never }[ProfileFieldName];

type ValueOf<Row> = Row extends { kind: 'list' }
  ? string[]
  : Row extends { kind: 'number' }
    ? number | null
    : Row extends { default: string } | { fallback: string }
      ? string
      : string | null;

/** The fields as the API returns them. */
export type ProfileValues = { -readonly [Name in ProfileFieldName]: ValueOf<Fields[Name]> };
export type PublicProfileValues = Pick<ProfileValues, PublicFieldName>;

/** The fields as the `users` table stores them. */
export type ProfileColumns = {
  -readonly [Name in ProfileFieldName as Fields[Name]['column']]: Fields[Name] extends { kind: 'number' } ? number | null : string | null;
};

export interface ProfileField<Name = ProfileFieldName> extends ProfileRow {
  name: Name;
  column: keyof ProfileColumns;
}

export const PROFILE_FIELD_LIST = Object.entries(PROFILE_FIELDS).map(([name, row]) => ({ name, ...row })) as ProfileField[];
export const PUBLIC_FIELD_LIST = PROFILE_FIELD_LIST.filter(({ isPublic }) => isPublic) as ProfileField<PublicFieldName>[];
