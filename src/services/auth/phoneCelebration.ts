import type { AuthUser } from '#/shared/wire/auth.ts';
import { storedJson } from '../lib/index.ts';
import { isRecord } from './authState.ts';
import { barePhone, detectPhoneCountry, type PhoneCelebration } from './callingCodes.ts';

const celebrated = storedJson('kelumi_celebrated_phone_verifications_v1', isRecord, {});

/** Returns the celebration for a phone number the first time only, and null after that. */
export function celebrationFor(user: AuthUser, phone: string | null | undefined): PhoneCelebration | null {
  const number = barePhone(phone ?? '');
  const key = `${user.id}::${number}`;
  const earlier = celebrated.read();
  if (!number || key in earlier) return null;
  celebrated.write({ ...earlier, [key]: Date.now() });
  return detectPhoneCountry(phone, user.location);
}
