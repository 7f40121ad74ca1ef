/*
 * Stacks contact verification, a password form and the login devices. The password form keeps its
 * two fields in local state and sends them through `submitTask`. `useTaskButton` reads the shared
 * request state that `submitTask` writes, so the button shows progress for its own task and is
 * disabled while another one runs.
 */
import { useState } from 'react';
import { PanelBlock } from '#/client/common/PanelBlock.tsx';
import { announce } from '#/client/common/settingsPanel.ts';
import { Button, PasswordField } from '#/client/kit/index.ts';
import { authService } from '#/services/auth/index.ts';
import { ContactVerification } from './ContactVerification.tsx';
import { LoginDevices } from './LoginDevices.tsx';
import { submitTask, useTaskButton } from './security.ts';

/** The server refuses a shorter one. */
const MIN_PASSWORD_LENGTH = 8;

function PasswordChange() {
  const taskButton = useTaskButton();
  const [currentPassword, setCurrentPassword] = useState('');
  const [newPassword, setNewPassword] = useState('');

  const update = submitTask('password', 'Could not update password.', async () => {
    // An empty current password is sent as `undefined`, so an account without one does not submit
    // an empty string.
    await authService.updatePassword({ currentPassword: currentPassword || undefined, newPassword });
    // Reached only after the update resolves. If it throws, `submitTask` handles the error and
    // both fields keep their text for another try.
    setCurrentPassword('');
    setNewPassword('');
    announce('Account password updated! 🔐');
  });

  return (
    <PanelBlock title="Set / Update Password">
      <form onSubmit={update} className="grid grid-cols-1 gap-3">
        <PasswordField label="Current password (optional if newly onboarded)" value={currentPassword} onChange={setCurrentPassword} />
        <PasswordField
          newPassword
          label={`New password (min ${MIN_PASSWORD_LENGTH} chars)`}
          value={newPassword}
          onChange={setNewPassword}
        />
        <Button size="small" className="justify-self-end" {...taskButton('password', newPassword.length >= MIN_PASSWORD_LENGTH)}>
          Update
        </Button>
      </form>
    </PanelBlock>
  );
}

export default function SecurityPanel() {
  return (
    <>
      <ContactVerification />
      <PasswordChange />
      <LoginDevices />
    </>
  );
}
