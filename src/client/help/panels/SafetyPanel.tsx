/*
 * Shows safety advice above a form for support tickets. The form keeps its fields in its own
 * state, and submitting it only reports that sending isn't available. The panel keys the form by
 * the current identity, which ties the typed text to one account.
 */
import { ShieldCheck } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { PanelBlock } from '#/client/common/PanelBlock.tsx';
import { Button, DemoNote, Field, Select } from '#/client/kit/index.ts';
import { useIdentityKey } from '#/services/accountScope.ts';
import { notAvailable } from '#/services/lib/index.ts';

/**
 * Named because it is used twice: as an option and as the form's first choice, which must be equal
 * for the select to show it.
 */
const SCAM = 'Report scam / imposter user';
const CATEGORIES = [SCAM, 'Report visual / system bug', 'Payment / wallet pending issue', 'Verification request appeal'].map((label) => ({
  value: label,
  label,
}));

function submit(event: FormEvent): void {
  // Stops the browser from submitting the form and reloading the page, which would lose the typed
  // description.
  event.preventDefault();
  notAvailable('send');
}

function TicketForm() {
  // Both fields live in this component, so they last only as long as it stays mounted under the
  // same key.
  const [category, setCategory] = useState(SCAM);
  const [description, setDescription] = useState('');
  return (
    <form onSubmit={submit} className="grid grid-cols-1 gap-4">
      <DemoNote className="text-sm!">
        Tickets cannot be sent yet. If you are in danger, call your local emergency number now (112 in Nigeria). If a scam took your money,
        call your bank. To report an account, open its profile and choose Report.
      </DemoNote>
      <Select label="Issue Category" options={CATEGORIES} value={category} onChange={setCategory} />
      <Field
        label="Full Description"
        rows={3}
        placeholder="Provide link, screenshot info, or technical behavior..."
        value={description}
        onChange={setDescription}
      />
      <Button type="submit" variant="accent" fullWidth>
        Submit Emergency Ticket
      </Button>
    </form>
  );
}

export default function SafetyPanel() {
  // When this key changes, React discards the old form with its state and mounts a new one with
  // the default category and an empty description.
  const identity = useIdentityKey();
  return (
    <>
      <section className="mb-6 rounded-media bg-amber/10 p-4">
        <h3 className="mb-2 flex items-center gap-2 font-extrabold text-white">
          <ShieldCheck aria-hidden size={20} className="text-amber" />
          Kelumi Safety Guidelines
        </h3>
        <div className="grid gap-2 text-sm">
          <p>Never share your master account password or 2FA codes with anyone, including individuals claiming to be Kelumi staff.</p>
          <p>Report suspicious monetization offerings or copyright issues immediately below.</p>
        </div>
      </section>
      <PanelBlock title="Log Support / Bug Ticket">
        {/* Another account must not see what this one typed. */}
        <TicketForm key={identity} />
      </PanelBlock>
    </>
  );
}
