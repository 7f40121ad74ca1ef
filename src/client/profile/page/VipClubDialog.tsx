/*
 * Shows what the VIP club offers and two ways out of it. The caller owns the open state, and both
 * buttons hand control back through `onClose`; joining also calls `notAvailable`, and no payment
 * is started here.
 */
import { Check, Crown } from 'lucide-react';
import { Button, DemoNote, Dialog, IconDisc } from '#/client/kit/index.ts';
import { notAvailable } from '#/services/lib/index.ts';

/**
 * Each text doubles as the React key of its list item, so two equal entries would clash.
 */
const BENEFITS = [
  'Access all [VIP] exclusive masterclasses',
  'Download the project assets of two 3D tools',
  'Direct VIP badge in comments & chats',
];

export default function VipClubDialog({ open, onClose, name }: { open: boolean; onClose(): void; name: string }) {
  // The dialog is closed before `notAvailable` runs, so its response does not come while this
  // dialog is still asked to be open.
  const join = () => {
    onClose();
    notAvailable();
  };
  return (
    <Dialog
      open={open}
      onClose={onClose}
      title={`${name} Zozudad Ezaz`}
      eyebrow={<IconDisc icon={Crown} variant="accent" className="mb-4" />}
    >
      <p className="text-muted">Unlock exclusive 3D render masterclasses, project project files, and priority messaging.</p>
      <ul className="my-4 grid gap-2.5 text-sm font-semibold text-white">
        {BENEFITS.map((benefit) => (
          <li key={benefit} className="flex gap-2.5">
            <Check aria-hidden size={18} className="shrink-0 text-amber" />
            {benefit}
          </li>
        ))}
      </ul>
      <DemoNote>Demonstration: this offer is an example, and no money moves.</DemoNote>
      <div className="mt-5 flex flex-wrap gap-2 *:grow *:px-3">
        <Button onClick={onClose}>Maybe Later</Button>
        <Button variant="accent" onClick={join}>
          Join ₦2,500/mo
        </Button>
      </div>
    </Dialog>
  );
}
