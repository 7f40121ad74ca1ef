/*
 * Collects the details of a new room in one form object and hands them to `createRoom` when the
 * form is submitted. The choice of start runs through the whole dialog: it shows or hides the time
 * field, changes the note and the button in the footer, and decides whether a time is passed on.
 * Each control reports its new value to `change`, which replaces the form object and so redraws
 * the dialog.
 */
import { CalendarClock, Radio } from 'lucide-react';
import { type FormEvent, useId, useState } from 'react';
import { Button, Chips, DemoNote, Field, Segments, Sheet, Switch } from '#/client/kit/index.ts';
import { ROOM_TOPICS } from './records.ts';
import { closeCreateForm, createRoom, useRoomUser } from './roomsView.ts';

/**
 * The form's type is taken from this object, so the casts matter: without them `start` would be
 * any string, and `topic` could be narrowed to the first topic alone. `scheduledAt` is free text
 * that is never parsed here.
 */
const INITIAL = {
  title: '',
  description: '',
  topic: ROOM_TOPICS[0] as (typeof ROOM_TOPICS)[number],
  start: 'now' as 'now' | 'later',
  scheduledAt: 'Tomorrow, 7:00 PM',
  recordingEnabled: true,
  whoCanSpeak: 'following' as 'open' | 'following' | 'invited',
};

/** The form to host a room, now or later. Mount it for each opening. */
export function CreateRoomModal({ isOpen }: { isOpen: boolean }) {
  const host = useRoomUser();
  // The submit button is in the sheet's footer, outside the form element, so it submits only
  // because its `form` attribute carries this id.
  const formId = useId();
  // `INITIAL` is read on mounting only. A component that stayed mounted would open again with the
  // earlier input.
  const [form, setForm] = useState(INITIAL);
  const { title, description, topic, start, scheduledAt, recordingEnabled, whoCanSpeak } = form;
  // Merges into the form of the current render. Two calls in one event handler would both start
  // from the same object, and the second would undo the first, so pass related changes together.
  const change = (changes: Partial<typeof INITIAL>) => setForm({ ...form, ...changes });
  const isScheduled = start === 'later';

  const submit = (event: FormEvent) => {
    // Otherwise the browser would submit the form itself and load a new page.
    event.preventDefault();
    // A title of spaces is not empty, so it has to be trimmed before the test. The footer button
    // is disabled by the same condition.
    if (!title.trim()) return;
    // A blank description becomes undefined instead of an empty string. The time is prefilled even
    // when the room starts now, so it is passed only for a scheduled room.
    createRoom({
      title: title.trim(),
      description: description.trim() || undefined,
      topic,
      isScheduled,
      scheduledAt: isScheduled ? scheduledAt : undefined,
      recordingEnabled,
      host,
    });
  };

  return (
    <Sheet
      open={isOpen}
      onClose={closeCreateForm}
      title="Host a Kelumi Room"
      closeLabel="Close"
      size="full"
      footer={
        <>
          <DemoNote className="mb-3">
            Demonstration: the room stays on this device, without sound{isScheduled ? '' : ', and ends when the app is closed or reloaded'}.
          </DemoNote>
          <Button
            type="submit"
            form={formId}
            variant="accent"
            size="large"
            icon={isScheduled ? CalendarClock : Radio}
            fullWidth
            disabled={!title.trim()}
          >
            {isScheduled ? 'Schedule Room' : 'Go Live Now'}
          </Button>
        </>
      }
    >
      <form id={formId} onSubmit={submit} className="grid grid-cols-1 gap-4">
        <Field
          label="What do you want to talk about?"
          placeholder="Give your room a clear title..."
          maxLength={80}
          required
          autoComplete="off"
          enterKeyHint="go"
          value={title}
          onChange={(value) => change({ title: value })}
        />
        <Field
          label="Description (Optional)"
          placeholder="Add context or agenda for your listeners..."
          maxLength={200}
          rows={2}
          value={description}
          onChange={(value) => change({ description: value })}
        />
        <Chips
          label="Select Room Topic"
          showLabel
          variant="accent"
          options={ROOM_TOPICS.map((name) => ({ value: name, label: name }))}
          value={topic}
          onChange={(value) => change({ topic: value })}
          className="-mx-5 px-5"
        />
        <Segments
          label="Start"
          options={[
            { value: 'now', label: 'Start Now' },
            { value: 'later', label: 'Schedule Later' },
          ]}
          value={start}
          onChange={(value) => change({ start: value })}
        />
        {isScheduled && (
          <Field
            label="Scheduled Time"
            placeholder="e.g. Today, 9:00 PM or 2026-09-04 18:00"
            autoComplete="off"
            value={scheduledAt}
            onChange={(value) => change({ scheduledAt: value })}
          />
        )}
        <Switch
          label="Record Room Replay"
          hint="Save audio for followers to listen after the live room ends"
          checked={recordingEnabled}
          onChange={(checked) => change({ recordingEnabled: checked })}
        />
        <div>
          <Segments
            label="Who Can Speak"
            showLabel
            options={[
              { value: 'open', label: 'Everyone' },
              { value: 'following', label: 'Following' },
              { value: 'invited', label: 'Invited Only' },
            ]}
            value={whoCanSpeak}
            onChange={(value) => change({ whoCanSpeak: value })}
          />
          <p className="mt-2 text-sm text-muted">You approve every request to speak yourself.</p>
        </div>
      </form>
    </Sheet>
  );
}
