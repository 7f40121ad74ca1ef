import type { KelumiDatabase } from '../../server/db.ts';
import { plainLetters } from '../../shared/handle.ts';
import { isFreeHandle } from '../names.ts';
import type { VerifiedProviderIdentity } from './identity.ts';

const NUMBERED_FORMS = 6;

/** Possible handles, best first. */
function handleCandidates({ displayName, firstName, email, isPrivateRelay }: VerifiedProviderIdentity): string[] {
  const fullName = plainLetters(displayName ?? '')
    .replace(/[^a-z0-9\s]/g, '')
    .trim()
    .replace(/\s+/g, '_');
  const first = plainLetters(firstName ?? '').replace(/[^a-z0-9]/g, '');
  const mailbox = isPrivateRelay
    ? ''
    : (email ?? '')
        .replace(/@.*/s, '')
        .toLowerCase()
        .replace(/[^a-z0-9_]/g, '_')
        .replace(/^_+|_+$/g, '');
  return [
    fullName.slice(0, 20),
    ...(first.length >= 2 ? [first.slice(0, 18), `${first.slice(0, 15)}_kelumi`] : []),
    mailbox.slice(0, 20),
    'kelumi_member',
  ];
}

/** Returns the first candidate, or a numbered form of it, that people may have and nobody has at the time of the lookup. */
export async function findFreeHandle(db: KelumiDatabase, candidates: string[]): Promise<string> {
  for (const candidate of candidates.filter(isFreeHandle)) {
    const numbered = () => `${candidate.slice(0, 18)}_${100 + Math.floor(Math.random() * 9000)}`;
    // "demo" is free, but not "demo_100".
    for (const handle of [candidate, ...Array.from({ length: NUMBERED_FORMS }, numbered).filter(isFreeHandle)]) {
      if (!(await db.findUserByUsername(handle))) return handle;
    }
  }
  return `kelumi_${crypto.randomUUID().slice(0, 8)}`;
}

export const generateUniqueKelumiHandle = (db: KelumiDatabase, identity: VerifiedProviderIdentity): Promise<string> =>
  findFreeHandle(db, handleCandidates(identity));
