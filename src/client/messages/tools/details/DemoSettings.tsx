// Settings that only a local chat has. They live in memory and affect nothing but their own rows.
import { Check, HardDrive, Lock, Timer } from 'lucide-react';
import { useState } from 'react';
import { Button, DemoNote, PinPad, RadioList, SettingRow, Sheet } from '#/client/kit/index.ts';
import { notAvailable, notify } from '#/services/lib/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import type { DisappearingTimer } from '../types.ts';

interface RowProps<Value> {
  isPersistent: boolean;
  value: Value;
  onChange(value: Value): void;
}

/** A row's sheet. In a real conversation `refuse` runs instead of opening it. */
function useSheet(isPersistent: boolean, refuse: () => void = notAvailable) {
  const [open, setOpen] = useState(false);
  const show = () => {
    triggerHaptic();
    if (isPersistent) refuse();
    else setOpen(true);
  };
  return { show, sheet: { open, onClose: () => setOpen(false), closeLabel: 'Close' } };
}

/** In megabytes. */
export const DEMO_STORAGE = { photos: 84.2, presets: 18.6, voice: 5.9 };

const STORAGE_LINES = [
  { kind: 'photos', label: 'Photos & Videos', notice: 'Photo cache cleared! 📸' },
  { kind: 'presets', label: 'Presets & Files', notice: 'Files cache cleared! 📁' },
  { kind: 'voice', label: 'Voice Notes', notice: 'Voice notes cache cleared! 🎙️' },
] as const;

const megabytes = (size: number) => `${size.toFixed(1)} MB`;

export function StorageRow({ isPersistent, value, onChange }: RowProps<typeof DEMO_STORAGE>) {
  const { show, sheet } = useSheet(isPersistent, () =>
    notify('Per-chat storage management is not connected yet. No storage was cleared.', 'gold'),
  );
  const total = megabytes(value.photos + value.presets + value.voice);
  const clearAll = () => {
    onChange({ photos: 0, presets: 0, voice: 0 });
    notify('All thread cache cleared successfully!');
    sheet.onClose();
  };
  return (
    <>
      <SettingRow
        icon={HardDrive}
        label="Manage storage"
        hint="View media footprint & cached data"
        value={isPersistent ? 'Not tracked' : total}
        onClick={show}
      />
      <Sheet
        {...sheet}
        title="Thread Storage Breakdown"
        footer={
          <Button variant="danger" fullWidth onClick={clearAll}>
            Clear All Thread Cache
          </Button>
        }
      >
        <p className="mt-2 text-center text-3xl font-extrabold text-white tabular-nums">{total}</p>
        <p className="mb-5 text-center text-sm text-muted">Total storage occupied by this thread</p>
        <ul className="row-group">
          {STORAGE_LINES.map(({ kind, label, notice }) => (
            <li key={kind} className="flex h-14 items-center gap-2 pr-2 pl-4">
              <span className="flex-1 font-semibold text-white">{label}</span>
              <span className="text-sm text-muted tabular-nums">{megabytes(value[kind])}</span>
              <Button
                variant="quiet"
                size="small"
                disabled={value[kind] === 0}
                onClick={() => {
                  onChange({ ...value, [kind]: 0 });
                  notify(notice, 'success', { subject: 'chat setting' });
                }}
              >
                Clear
              </Button>
            </li>
          ))}
        </ul>
        <DemoNote className="mt-3">Demonstration: these figures are samples.</DemoNote>
      </Sheet>
    </>
  );
}

const TIMERS = (['Off', '24 Hours', '7 Days', '90 Days'] as const).map((value) => ({ value, label: value }));

export function TimerRow({ isPersistent, value, onChange }: RowProps<DisappearingTimer>) {
  const { show, sheet } = useSheet(isPersistent);
  const choose = (timer: DisappearingTimer) => {
    onChange(timer);
    notify(`Disappearing messages set to: ${timer}`, 'success', { subject: 'chat setting' });
    sheet.onClose();
  };
  return (
    <>
      <SettingRow icon={Timer} label="Disappearing messages" hint="Auto-remove chat messages after duration" value={value} onClick={show} />
      <Sheet {...sheet} title="Disappearing Messages Timer">
        <p className="mb-4 text-sm text-muted">
          When enabled, new messages sent in this thread will disappear for both participants after the selected duration.
        </p>
        <RadioList label="Timer" options={TIMERS} value={value} onChange={choose} />
        <p className="mt-4 text-xs text-muted">Timer setting updates in real-time for all active devices.</p>
        <DemoNote className="mt-2">Demonstration: no message is removed.</DemoNote>
      </Sheet>
    </>
  );
}

const PIN_LENGTH = 4;

/** `value` is the PIN, or empty while unlocked. */
export function LockRow({ isPersistent, value: lockPin, onChange }: RowProps<string>) {
  const { show, sheet } = useSheet(isPersistent);
  const [entry, setEntry] = useState('');

  const enter = (digits: string) => {
    triggerHaptic();
    setEntry(digits);
  };
  const setLock = (pin: string, notice: string) => {
    setEntry('');
    if (lockPin && entry !== lockPin) return notify('That PIN is not correct.', 'error');
    onChange(pin);
    notify(notice);
    sheet.onClose();
  };
  const confirm = () => {
    triggerHaptic();
    if (entry.length < PIN_LENGTH) notify('Please enter a 4-digit PIN', 'error');
    else if (lockPin) setLock('', 'Chat Unlocked');
    else setLock(entry, 'Chat Locked with PIN! 🔒');
  };

  return (
    <>
      <SettingRow
        icon={Lock}
        label="Chat lock"
        hint="Protect chat thread with 4-digit PIN"
        value={lockPin ? 'Locked' : 'Off'}
        onClick={show}
      />
      <Sheet
        {...sheet}
        title="Security Chat Lock"
        footer={
          <div className="flex gap-3">
            <Button onClick={() => setLock('', 'Chat Lock Disabled')} className="flex-1">
              Disable Security Lock
            </Button>
            <Button variant="accent" icon={Check} aria-label="Confirm PIN" onClick={confirm} className="w-24" />
          </div>
        }
      >
        <Lock aria-hidden size={28} className="mx-auto mb-2 text-amber" />
        <h3 className="text-center text-lg font-extrabold text-white">{lockPin ? 'Chat Lock is Active' : 'Set 4-Digit Passcode'}</h3>
        <PinPad
          label={
            lockPin ? 'Enter 4 digits to unlock or disable security lock.' : 'Choose a 4-digit security PIN to restrict thread access.'
          }
          length={PIN_LENGTH}
          value={entry}
          onChange={enter}
          extraKey={
            <Button variant="quiet" size="large" onClick={() => enter('')}>
              C
            </Button>
          }
        />
        <DemoNote className="mt-4 justify-center">Demonstration: the chat still opens without the PIN.</DemoNote>
      </Sheet>
    </>
  );
}
