/*
 * Confirms the end of the hosted room before another is opened: both buttons and the dialog's own
 * closing lead to roomsView, and closing counts as Cancel.
 */
import { Button, Dialog } from '#/client/kit/index.ts';
import type { LiveRoom } from './records.ts';
import { cancelSwitch, confirmSwitch } from './roomsView.ts';

/** Asks a host who opens another room whether to end the current one. */
export function SwitchRoomDialog({ room, isOpen }: { room: LiveRoom; isOpen: boolean }) {
  // The room passed in is the one that would end, not the one the host wants to open.
  return (
    <Dialog
      open={isOpen}
      onClose={cancelSwitch}
      alert
      title="End your live room first?"
      actions={
        <>
          <Button onClick={cancelSwitch}>Cancel</Button>
          <Button variant="danger" onClick={confirmSwitch}>
            End Room
          </Button>
        </>
      }
    >
      You are hosting “<bdi>{room.title}</bdi>”. It ends for everyone in it{room.recordingEnabled && ', and its replay is kept'}.
    </Dialog>
  );
}
