import { storedJson, storedText } from '../lib/index.ts';

const EMAIL_PROMPT_DELAY_MS = 60_000;
const PHONE_PROMPT_DELAY_MS = 300_000;

/** When a user registered, and the history of both prompts. Times are epoch milliseconds. */
export interface ContactPromptRecord {
  userId: string;
  registeredAt: number;
  /** The `bootId` of the registration or of the latest return. */
  registrationSessionId: string;
  hasExitedSinceRegistration: boolean;
  lastReturnedAt: number | null;
  emailBannerShownAt: number | null;
  emailBannerClosedAt: number | null;
  emailCompletedAt: number | null;
  phoneBannerShownAt: number | null;
  phoneBannerClosedAt: number | null;
  phoneCompletedAt: number | null;
}

type Records = Record<string, ContactPromptRecord>;

const records = storedJson<Records>(
  'kelumi_progressive_contact_records_v1',
  (value): value is Records => typeof value === 'object' && value !== null && !Array.isArray(value),
  {},
);
const appSession = storedText('kelumi_current_app_session_id_v1', 'session');

const newId = (prefix: string): string => `${prefix}_${Date.now()}_${Math.random().toString(36).slice(2, 9)}`;
/** Unique per page load. */
const bootId = newId('boot');

function save(record: ContactPromptRecord): ContactPromptRecord {
  if (!records.write({ ...records.read(), [record.userId]: record })) {
    console.warn('[ProgressiveContactManager] Failed to persist state:', 'the browser refused to store it');
  }
  return record;
}

const getRecord = (userId: string): ContactPromptRecord | null => (userId && records.read()[userId]) || null;

/** Updates the user's record, if there is one. `change` returns null to leave it as it is. */
function update(userId: string, change: (record: ContactPromptRecord) => Partial<ContactPromptRecord> | null) {
  const record = getRecord(userId);
  const changes = record && change(record);
  return changes ? save({ ...record, ...changes }) : record;
}

const shown =
  (kind: 'email' | 'phone') =>
  (userId: string, at = Date.now()) =>
    update(userId, (record) => (record[`${kind}BannerShownAt`] ? null : { [`${kind}BannerShownAt`]: at }));

const closed =
  (kind: 'email' | 'phone') =>
  (userId: string, completed = false, at = Date.now()) =>
    update(userId, (record) => ({
      [`${kind}BannerShownAt`]: record[`${kind}BannerShownAt`] ?? at,
      [`${kind}BannerClosedAt`]: at,
      ...(completed && { [`${kind}CompletedAt`]: at }),
    }));

/**
 * Decides when a new user is asked for an e-mail address and later for a phone number, once each. It has no timer: the shell polls
 * it. Users without a record are never asked.
 */
export const ProgressiveContactManager = {
  getCurrentBootId: (): string => bootId,
  getRecord,

  recordRegistration(userId: string, at = Date.now()): ContactPromptRecord {
    if (!appSession.read()) appSession.write(newId('sess'));
    return save({
      userId,
      registeredAt: at,
      registrationSessionId: bootId,
      hasExitedSinceRegistration: false,
      lastReturnedAt: null,
      emailBannerShownAt: null,
      emailBannerClosedAt: null,
      emailCompletedAt: null,
      phoneBannerShownAt: null,
      phoneBannerClosedAt: null,
      phoneCompletedAt: null,
    });
  },

  /** Records a return on a new page load. */
  recordAppReturnIfApplicable: (userId: string, at = Date.now()) =>
    update(userId, (record) =>
      record.registrationSessionId === bootId
        ? null
        : {
            hasExitedSinceRegistration: record.hasExitedSinceRegistration || !record.emailBannerShownAt,
            lastReturnedAt: at,
            registrationSessionId: bootId,
          },
    ),

  /** Records a return when the page becomes visible again. */
  recordVisibilityReturn: (userId: string, at = Date.now()) =>
    update(userId, (record) => ({
      hasExitedSinceRegistration: record.hasExitedSinceRegistration || !record.phoneBannerShownAt,
      lastReturnedAt: at,
    })),

  markEmailBannerShown: shown('email'),
  markEmailBannerClosed: closed('email'),
  markPhoneBannerShown: shown('phone'),
  markPhoneBannerClosed: closed('phone'),

  /** When the e-mail prompt is due, or null for never. */
  getEmailBannerEligibleAt(userId: string, hasEmail: boolean): number | null {
    const record = getRecord(userId);
    if (!record || hasEmail || record.emailBannerShownAt || record.emailCompletedAt) return null;
    return ((record.hasExitedSinceRegistration && record.lastReturnedAt) || record.registeredAt) + EMAIL_PROMPT_DELAY_MS;
  },

  /** When the phone prompt is due. Null until the e-mail prompt has been completed. */
  getPhoneBannerEligibleAt(userId: string, hasPhone: boolean): number | null {
    const record = getRecord(userId);
    if (!record?.emailCompletedAt || hasPhone || record.phoneBannerShownAt || record.phoneCompletedAt) return null;
    return record.emailCompletedAt + PHONE_PROMPT_DELAY_MS;
  },
};
