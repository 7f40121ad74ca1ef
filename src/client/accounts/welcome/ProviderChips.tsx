/*
 * Renders one button per offered provider, plus a passkey button on the login step. Presses go to
 * entry.ts, which records the running request in the flow's busy field and then moves the flow on
 * or stores an error. The buttons read step and busy back through useFlow, so they keep no state
 * of their own.
 */
import { Apple, FingerprintPattern } from 'lucide-react';
import { Button, type Icon } from '#/client/kit/index.ts';
import { offeredProviders, type Provider } from '#/services/auth/platform.ts';
import { continueWith, signInWithPasskey } from './entry.ts';
import { type StepProps, useFlow } from './parts.tsx';

const GoogleLetter: Icon = ({ size, className }) => (
  <svg aria-hidden="true" viewBox="0 0 24 24" width={size} height={size} className={className}>
    <path d="M18.9 6.4a8.5 8.5 0 1 0 1.6 6.1h-8" fill="none" stroke="currentColor" strokeWidth="3.4" />
  </svg>
);

/**
 * Keyed by Provider, so a provider added to that type fails to compile until it has a name and an
 * icon here.
 */
const PROVIDERS: Record<Provider, { name: string; icon: Icon }> = {
  google: { name: 'Google', icon: GoogleLetter },
  apple: { name: 'Apple', icon: Apple },
};

/** Passwordless sign-in buttons. A passkey needs an existing account, so it is offered only on the login step. */
export function ProviderChips({ flow, host }: StepProps) {
  const { step, busy } = useFlow(flow);
  const isSigningIn = step === 'login';
  // Off the login step there is no passkey button, so without providers the divider text would
  // stand above an empty row.
  if (offeredProviders.length === 0 && !isSigningIn) return null;
  return (
    <div>
      <p
        aria-hidden
        className="mb-4 flex items-center gap-3 text-xs text-muted before:h-px before:flex-1 before:bg-hairline after:h-px after:flex-1 after:bg-hairline"
      >
        or continue with
      </p>
      <div className="flex gap-2 *:min-w-0 *:flex-1 *:px-1! *:text-sm!">
        {offeredProviders.map((provider) => {
          const { name, icon } = PROVIDERS[provider];
          return (
            <Button key={provider} icon={icon} loading={busy === provider} onClick={() => continueWith(flow, host, provider)}>
              <span>
                <span className="sr-only">Continue with </span>
                {name}
              </span>
            </Button>
          );
        })}
        {isSigningIn && (
          <Button icon={FingerprintPattern} loading={busy === 'passkey'} onClick={() => signInWithPasskey(flow, host)}>
            <span>
              <span className="sr-only">Sign in with </span>Passkey
            </span>
          </Button>
        )}
      </div>
    </div>
  );
}
