import type { DatabaseBinding } from './bindings.ts';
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

/** Every data class. The type and the methods of `KelumiDatabase` both follow from this list. */
const DATA_CLASSES = [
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
] as const;

type Merged<Classes> = Classes extends readonly [new (db: DatabaseBinding) => infer Data, ...infer Rest] ? Data & Merged<Rest> : unknown;

/** The data access that all route modules share: the methods of every class in `data/`, over one database binding. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the loop below adds the methods that the interface declares
export class KelumiDatabase extends Connection {}
export interface KelumiDatabase extends Merged<typeof DATA_CLASSES> {}

// Only methods are copied, so a data class keeps no fields and marks its helpers `private` instead of `#`.
for (const { prototype } of DATA_CLASSES) {
  for (const [name, method] of Object.entries(Object.getOwnPropertyDescriptors(prototype))) {
    if (name === 'constructor') continue;
    if (name in KelumiDatabase.prototype) throw new Error(`Two data classes define ${name}.`);
    Object.defineProperty(KelumiDatabase.prototype, name, method);
  }
}
