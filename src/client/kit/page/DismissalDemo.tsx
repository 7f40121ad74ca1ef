/*
 * Lets one of three overlays be opened under a chosen dismissal mode and prints which handler
 * closed it. The buttons call show, which sets the open overlay and clears the printed name; the
 * overlays close through close or minimise, which go through show too and print 'onClose' or
 * 'onDismiss'. All three overlays receive the same shared props, so the mode chips act on each
 * alike.
 */
import { ChevronRight, LogOut } from 'lucide-react';
import { useState } from 'react';
import { notAvailable } from '#/services/lib/index.ts';
import { Button, Chips, DemoNote, Dialog, PersonLine, RadioList, Sheet, SideDrawer, Switch } from '../index.ts';
import { Row } from './Section.tsx';

type Overlay = 'sheet' | 'dialog' | 'drawer';

/**
 * 'ignore' and 'minimise' are compared as literals in shared, where a value renamed only here
 * would quietly act like 'close'.
 */
const MODES = [
  { value: 'close', label: 'Closes' },
  { value: 'ignore', label: 'Is ignored' },
  { value: 'minimise', label: 'Minimises' },
];

const SUB_PANELS = ['Privacy', 'Notifications', 'Downloads'];

/**
 * The label doubles as the value, so the chosen reason is held as its full text.
 */
const REASONS = ['Spam or promotional', 'Harassment or hate speech', 'Misinformation or scam'].map((label) => ({ value: label, label }));

/** Shows what swipe, Escape and the backdrop do with `dismissible` and `onDismiss`, for each kind of overlay. */
export function DismissalDemo() {
  const [mode, setMode] = useState('close');
  // Holds a single name, so opening one overlay closes whichever was open; undefined means none.
  const [open, setOpen] = useState<Overlay>();
  // Undefined shows the drawer's main list. Neither show nor close touches it, so a drawer closed
  // on 'Privacy' opens there again.
  const [subPanel, setSubPanel] = useState<string>();
  // Stays undefined until a reason is picked, which keeps the Report button disabled.
  const [reason, setReason] = useState<string>();
  const [outcome, setOutcome] = useState('');
  // Opening passes no handler, so the default empty string wipes the previous outcome.
  const show = (overlay: Overlay | undefined, handler = '') => {
    setOpen(overlay);
    setOutcome(handler);
  };
  const close = () => show(undefined, 'onClose');
  const minimise = () => show(undefined, 'onDismiss');
  // With 'close', dismissible is true and onDismiss undefined, so onClose is the one handler
  // given. 'ignore' turns dismissible off. 'minimise' adds onDismiss, which hides the overlay just
  // as close does but prints the other name.
  const shared = {
    onClose: close,
    closeLabel: 'Close',
    dismissible: mode !== 'ignore',
    onDismiss: mode === 'minimise' ? minimise : undefined,
  };
  return (
    <>
      <div className="grid gap-2">
        <p className="flex justify-between text-sm font-semibold text-soft">
          Swipe, Escape or the backdrop
          <span data-outcome className="text-amber">
            {outcome}
          </span>
        </p>
        <Chips label="Dismissal" options={MODES} value={mode} onChange={setMode} />
      </div>
      <Row>
        <Button onClick={() => show('sheet')}>Short sheet</Button>
        <Button onClick={() => show('dialog')}>Wide dialog</Button>
        <Button onClick={() => show('drawer')}>Side drawer</Button>
      </Row>
      <Sheet {...shared} open={open === 'sheet'} title="Recovery code">
        <p className="text-muted">Write it down. It is shown only once.</p>
        <p className="my-4 rounded-card bg-card py-5 text-center text-2xl font-extrabold tracking-wider text-white tabular-nums">
          4821 0937 5566
        </p>
        <DemoNote>Demonstration: this code unlocks nothing.</DemoNote>
      </Sheet>
      <Dialog
        {...shared}
        open={open === 'dialog'}
        size="wide"
        title="Report message"
        actions={
          <>
            <Button onClick={close}>Cancel</Button>
            <Button variant="danger" disabled={!reason} onClick={() => notAvailable('send')}>
              Report
            </Button>
          </>
        }
      >
        <p className="mb-4 text-muted">What is wrong with it?</p>
        <RadioList label="Reason" options={REASONS} value={reason} onChange={setReason} />
      </Dialog>
      <SideDrawer
        {...shared}
        open={open === 'drawer'}
        title={subPanel ?? 'Settings'}
        onBack={subPanel ? () => setSubPanel(undefined) : undefined}
        header={!subPanel && <PersonLine name="Amara Okafor" avatar="/avatars/amara.jpg" handle="amara" verified />}
        footer={
          !subPanel && (
            <Button variant="danger" icon={LogOut} fullWidth onClick={close}>
              Log Out
            </Button>
          )
        }
      >
        {subPanel ? (
          <Switch label="Private account" hint="Only followers see your posts." checked={false} onChange={() => notAvailable()} />
        ) : (
          <div className="grid gap-1.5 pt-2">
            {SUB_PANELS.map((name) => (
              <button
                key={name}
                type="button"
                onClick={() => setSubPanel(name)}
                className="flex h-13 items-center justify-between rounded-card bg-card px-4 font-semibold text-white transition-colors hover:bg-raised"
              >
                {name}
                <ChevronRight aria-hidden size={20} className="text-muted" />
              </button>
            ))}
          </div>
        )}
      </SideDrawer>
    </>
  );
}
