/*
 * Renders four showcase sections with the kit's buttons, choice controls, fields and state
 * messages in sample settings. Each function holds its own useState values and hands them to
 * controlled components, so a change travels from the control through its handler to the state and
 * back as a prop. No state is shared between the sections, and none of it is stored, so a remount
 * brings back the starting samples.
 */
import { Bell, Bookmark, CloudOff, Gamepad2, Grid3x3, Heart, Inbox, MessageCircle, Mic, Play, Send, Upload } from 'lucide-react';
import { useState } from 'react';
import {
  Banner,
  Button,
  Chips,
  Disclosure,
  EmptyState,
  Field,
  IconButton,
  PasswordField,
  PinPad,
  RangeRow,
  SearchField,
  Skeleton,
  Spinner,
  Switch,
  Tabs,
} from '../index.ts';
import { Row, Section } from './Section.tsx';

/**
 * The const assertion keeps the literal types, so each entry can be passed as the variant prop.
 * The string is also the key and the caption of its button, so an entry must not repeat.
 */
const VARIANTS = ['accent', 'soft', 'white', 'outline', 'quiet', 'danger'] as const;

export function ButtonsPart() {
  // A click on the large button sets this to true and no code here sets it back, so the button
  // stays busy until a remount.
  const [busy, setBusy] = useState(false);
  const [saved, setSaved] = useState(true);
  return (
    <Section title="Buttons">
      <Row>
        {VARIANTS.map((variant) => (
          <Button key={variant} variant={variant}>
            {variant}
          </Button>
        ))}
      </Row>
      <Row>
        <Button variant="accent" size="small" icon={Send}>
          Small
        </Button>
        <Button size="small">Follow</Button>
        <Button variant="accent" disabled>
          Disabled
        </Button>
        <Button variant="accent" busy>
          Sending
        </Button>
      </Row>
      <Button variant="accent" size="large" fullWidth busy={busy} onClick={() => setBusy(true)}>
        Create account
      </Button>
      <Row>
        <IconButton label="Games" icon={Gamepad2} />
        <IconButton label="Messages" icon={MessageCircle} count={3} />
        <IconButton label="Notifications" icon={Bell} count={120} />
        <IconButton label="Save" icon={Bookmark} variant="soft" pressed={saved} onClick={() => setSaved(!saved)} />
        <IconButton label="Record" icon={Mic} variant="accent" />
        <IconButton label="Send" icon={Send} variant="soft" disabled />
        <Spinner label="Loading" className="text-amber" />
      </Row>
    </Section>
  );
}

export function ChoicesPart() {
  const [sort, setSort] = useState('top');
  // A string because it has to equal an option's value. The label is made from the same kind of
  // string: '2000' becomes the number 2000 and shows as ₦2,000 in an English locale.
  const [amount, setAmount] = useState('2000');
  // An array, unlike the state of the other chips, because this group is multiple: two of its five
  // options start selected.
  const [interests, setInterests] = useState(['music', 'film']);
  const [tab, setTab] = useState('posts');
  const [on, setOn] = useState(true);
  // A number within the row's range of 1000 to 20000 and on its step: 1000 + 8 × 500 = 5000. The
  // formatted text is derived from it on every render, so the two cannot drift apart.
  const [budget, setBudget] = useState(5000);
  return (
    <Section title="Choices">
      <Chips
        label="Order of comments"
        value={sort}
        onChange={setSort}
        options={[
          { value: 'top', label: 'Top' },
          { value: 'new', label: 'Newest' },
          { value: 'old', label: 'Oldest' },
        ]}
      />
      <Chips
        label="Amount"
        tone="amber"
        value={amount}
        onChange={setAmount}
        options={['500', '1000', '2000', '5000', '10000'].map((value) => ({ value, label: `₦${Number(value).toLocaleString()}` }))}
      />
      <Chips
        label="Interests"
        multiple
        wrap
        value={interests}
        onChange={setInterests}
        options={['music', 'film', 'football', 'fashion', 'food'].map((value) => ({ value, label: value }))}
      />
      <Tabs
        label="Profile"
        value={tab}
        onChange={setTab}
        tabs={[
          { value: 'posts', label: 'Posts', icon: Grid3x3 },
          { value: 'reels', label: 'Reels', icon: Play },
          { value: 'liked', label: 'Liked', icon: Heart },
        ]}
      >
        <p className="py-4 text-muted">The panel of “{tab}”.</p>
      </Tabs>
      <Switch label="Data saver" hint="Clips load smaller and only when you play them." checked={on} onChange={setOn} />
      <Switch label="Not for you" checked={false} onChange={setOn} disabled />
      <RangeRow
        label="Budget"
        min={1000}
        max={20000}
        step={500}
        value={budget}
        onChange={setBudget}
        shown={`₦${budget.toLocaleString()}`}
      />
    </Section>
  );
}

export function FieldsPart() {
  const [name, setName] = useState('amara.sings');
  const [password, setPassword] = useState('');
  const [search, setSearch] = useState('afrobeats');
  const [bio, setBio] = useState('');
  // Starts partly filled, so the pad has digits to show before anything is typed.
  const [pin, setPin] = useState('123');
  // Undefined means no error; a string is handed to the pad as its error.
  const [wrong, setWrong] = useState<string>();
  return (
    <Section title="Fields">
      <Field label="Username" value={name} onChange={setName} hint="Letters, digits and dots." />
      <PasswordField
        label="Password"
        value={password}
        onChange={setPassword}
        error={password.length < 3 ? 'At least 8 characters.' : null}
      />
      <SearchField label="Search people" value={search} onChange={setSearch} />
      <Field label="About you" value={bio} onChange={setBio} lines={3} placeholder="What do you make?" />
      <PinPad
        label="Enter your wallet PIN"
        value={pin}
        error={wrong}
        onChange={(next) => {
          setPin(next);
          // Any edit withdraws the message of the previous attempt.
          setWrong(undefined);
        }}
        onComplete={() => {
          // Every completed PIN is turned down here, to show the error state. The pin is emptied
          // directly rather than through the onChange handler above, which would also clear the
          // message set next.
          setPin('');
          setWrong('That PIN is not right.');
        }}
        aside={<Button variant="quiet">Forgot?</Button>}
      />
    </Section>
  );
}

export function MessagesPart() {
  // Closing removes the banner from the tree, and nothing here brings it back before a remount.
  const [shown, setShown] = useState(true);
  return (
    <Section title="States">
      {shown && (
        <Banner icon={CloudOff} tone="red" title="You are offline" onClose={() => setShown(false)}>
          We keep trying.
        </Banner>
      )}
      <Banner icon={Upload} title="Uploading your reel" action={<Button size="small">Cancel</Button>} />
      <Disclosure title="Technical diagnostic">TypeError: the feed is empty</Disclosure>
      <div className="flex items-center gap-3">
        <Skeleton className="size-11 rounded-full" />
        <div className="grid flex-1 gap-2">
          <Skeleton className="h-3.5 w-2/5 rounded-full" />
          <Skeleton className="h-3 w-1/4 rounded-full" />
        </div>
      </div>
      <Skeleton className="h-40 rounded-media" />
      <EmptyState icon={Inbox} title="No messages yet" action={<Button variant="accent">Find people</Button>}>
        Say hello to somebody whose work you love.
      </EmptyState>
    </Section>
  );
}
