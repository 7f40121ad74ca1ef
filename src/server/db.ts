import { CodeData } from './data/codes.ts';
import { Connection } from './data/connection.ts';
import { MailJobData } from './data/mailJobs.ts';
import { NotificationData } from './data/notifications.ts';
import { PasskeyData } from './data/passkeys.ts';
import { ProviderData } from './data/providers.ts';
import { SessionData } from './data/sessions.ts';
import { SocialData } from './data/social.ts';
import { UserData } from './data/users.ts';
import { WalletData } from './data/wallet.ts';
import { WalletPinData } from './data/walletPins.ts';

/** The data access that all route modules share: the methods of every module in `data/`, over one database binding. */
export class KelumiDatabase extends Connection {}
export interface KelumiDatabase
  extends CodeData,
    MailJobData,
    NotificationData,
    PasskeyData,
    ProviderData,
    SessionData,
    SocialData,
    UserData,
    WalletData,
    WalletPinData {}

// Only methods are copied, so a module keeps no fields and marks its helpers `private` instead of `#`.
for (const { prototype } of [
  CodeData,
  MailJobData,
  NotificationData,
  PasskeyData,
  ProviderData,
  SessionData,
  SocialData,
  UserData,
  WalletData,
  WalletPinData,
]) {
  for (const [name, method] of Object.entries(Object.getOwnPropertyDescriptors(prototype))) {
    if (name === 'constructor') continue;
    if (name in KelumiDatabase.prototype) throw new Error(`Two data modules define ${name}.`);
    Object.defineProperty(KelumiDatabase.prototype, name, method);
  }
}
