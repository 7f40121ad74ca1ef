/*
 * Edits the missing profile details in the shared switcher state and hands them to `saveDetails`
 * with the host. The header gets no close handler here, unlike in the account creation view.
 */
import { Button } from '#/client/kit/index.ts';
import { RegistrationDetailsFields } from '../RegistrationDetailsFields.tsx';
import { saveDetails } from './switcher.ts';
import { ViewHeader } from './ViewHeader.tsx';
import { useSwitcher, type ViewProps } from './view.ts';

/** Asks for the birth date and gender of an account created before they were required. */
export function DetailsView({ switcher, host }: ViewProps) {
  // `details` is replaced as a whole on each change, so both handlers spread it first. Otherwise
  // choosing a gender would drop the birth date already entered.
  const { details, isBusy } = useSwitcher(switcher);
  return (
    <>
      <ViewHeader
        heading="Complete your account details"
        text="Your account is signed in. We only need to save the details missing from your profile."
      />
      <RegistrationDetailsFields
        birthDate={details.birthDate}
        onBirthDateChange={(birthDate) => switcher.set({ details: { ...details, birthDate } })}
        gender={details.gender}
        onGenderChange={(gender) => switcher.set({ details: { ...details, gender } })}
      />
      <Button variant="accent" size="large" fullWidth loading={isBusy} onClick={() => saveDetails(switcher, host)} className="mt-6">
        {isBusy ? 'Saving details...' : 'Save and continue'}
      </Button>
    </>
  );
}
