/*
 * Four page sections that show the kit's controls with sample data: buttons, choices, form fields
 * and status displays. Each section keeps its own `useState` values and passes them with their
 * setters to the controls, so the sections share no state and a remount restores the initial
 * values. Some controls get constants instead of state, which holds one look, such as disabled,
 * loading or a large count, permanently in view. The sections take no props and can be placed in
 * any order.
 */
import { Bell, Bookmark, CloudOff, Gamepad2, Grid3x3, Heart, Inbox, MessageCircle, Mic, Play, Send, Upload } from 'lucide-react';
import { useState } from 'react';
import {
  Banner,
  Button,
  Card,
  Chips,
  DemoNote,
  Disclosure,
  EmptyState,
  ErrorBox,
  ExternalLink,
  Field,
  Figure,
  Figures,
  FigureTiles,
  IconButton,
  IconDisc,
  NO_MONEY_MOVES,
  PasswordField,
  PinPad,
  RadioList,
  RangeRow,
  SearchField,
  Segments,
  SettingRow,
  Skeleton,
  SkeletonRows,
  Spinner,
  Switch,
  Tabs,
  Tag,
} from '../index.ts';
import { Row, Section } from './Section.tsx';

/**
 * `as const` keeps the literal names instead of widening them to `string`, so each can be checked
 * against the `variant` prop. The name is also the React key and the visible text, so it must not
 * repeat.
 */
const VARIANTS = ['accent', 'soft', 'white', 'outline', 'quiet', 'danger'] as const;

export function ButtonsSection() {
  // Belongs to the large button alone, which goes from idle to loading on a click. The "Sending"
  // button has a constant `loading` and never looks at this.
  const [loading, setLoading] = useState(false);
  // Starts true so that the pressed look is visible at once; each click inverts it.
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
        <Button variant="accent" loading>
          Sending
        </Button>
      </Row>
      <Button variant="accent" size="large" fullWidth loading={loading} onClick={() => setLoading(true)}>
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

export function ChoicesSection() {
  // Holds an option's `value`, not its label: "top" stands for the chip that reads "Top". A new
  // initial value has to equal one of the option values exactly, including its case.
  const [sort, setSort] = useState('top');
  // These options are mapped from plain strings, so value and label are the same text, hence the
  // capital letter here.
  const [period, setPeriod] = useState('Week');
  // The amounts stay strings as option values and become numbers only for the label: "2000" reads
  // ₦2,000 in an English locale. `toLocaleString` without an argument follows the user's locale,
  // so the separator can differ.
  const [amount, setAmount] = useState('2000');
  // Shared by the "Interests" chips and the "Interests in rows" list, so a choice made in one
  // shows in the other. The list offers only music and film, so the array can hold values, such as
  // "food", that have no row there.
  const [interests, setInterests] = useState(['music', 'film']);
  // There is a single panel child, whose text is built from this value, instead of one child for
  // each tab.
  const [tab, setTab] = useState('posts');
  const [on, setOn] = useState(true);
  // "nobody" is listed but disabled, which shows an unavailable row beside two that can be chosen.
  const [audience, setAudience] = useState('everyone');
  // A number, unlike the chip amounts. The start lies on the slider's grid: 1000 + 8 × 500 = 5000.
  // The formatted text is passed separately as `valueText`, so the currency sign never enters the
  // state.
  const [budget, setBudget] = useState(5000);
  return (
    <Section title="Choices">
      <Segments
        label="Period"
        options={['Day', 'Week', 'Month'].map((value) => ({ value, label: value }))}
        value={period}
        onChange={setPeriod}
      />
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
        variant="accent"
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
      <RadioList
        label="Who can watch"
        value={audience}
        onChange={setAudience}
        options={[
          { value: 'everyone', label: 'Everyone', hint: 'Shown in feeds, search and on your profile.' },
          { value: 'followers', label: 'Followers' },
          { value: 'nobody', label: 'Only me', disabled: true },
        ]}
      />
      <RadioList
        multiple
        label="Interests in rows"
        value={interests}
        onChange={setInterests}
        options={['music', 'film'].map((value) => ({ value, label: value }))}
      />
      <div className="row-group">
        <SettingRow icon={Bell} label="Notifications" hint="Likes, comments and tips" value="All" onClick={() => {}} />
        <Switch icon={CloudOff} label="Data saver" checked={on} onChange={setOn} className="mx-4 my-0.5" />
      </div>
      <Switch label="Not for you" checked={false} onChange={setOn} disabled />
      <RangeRow
        label="Budget"
        min={1000}
        max={20000}
        step={500}
        value={budget}
        onChange={setBudget}
        valueText={`₦${budget.toLocaleString()}`}
      />
    </Section>
  );
}

export function FieldsSection() {
  const [name, setName] = useState('amara.sings');
  const [password, setPassword] = useState('');
  const [search, setSearch] = useState('afrobeats');
  const [bio, setBio] = useState('');
  // Starts with three digits so that the pad is seen partly filled before anybody touches it.
  const [pin, setPin] = useState('123');
  // Undefined means no error. It is set when an entry is completed and cleared by the next change.
  const [pinError, setPinError] = useState<string>();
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
      <Field label="About you" value={bio} onChange={setBio} rows={3} placeholder="What do you make?" />
      <PinPad
        label="Enter your wallet PIN"
        value={pin}
        error={pinError}
        onChange={(next) => {
          setPin(next);
          // The message is about the previous attempt, so the first change of a new one removes
          // it.
          setPinError(undefined);
        }}
        onComplete={() => {
          // Every completed entry is refused without looking at the digits, so the error state is
          // easy to reach. Emptying the pad lets the next attempt start from the first digit.
          setPin('');
          // React batches this with the reset above, so the empty pad and the message appear in
          // the same render.
          setPinError('That PIN is not right.');
        }}
        extraKey={<Button variant="quiet">Forgot?</Button>}
      />
    </Section>
  );
}

export function StatesSection() {
  // Closing the offline banner takes it out of the tree. The upload banner below does not depend
  // on this and stays.
  const [shown, setShown] = useState(true);
  return (
    <Section title="States">
      {shown && (
        <Banner icon={CloudOff} variant="danger" title="You are offline" onClose={() => setShown(false)}>
          We keep trying.
        </Banner>
      )}
      <Banner icon={Upload} title="Uploading your reel" action={<Button size="small">Cancel</Button>} />
      <DemoNote>{NO_MONEY_MOVES}</DemoNote>
      <p className="text-soft">
        An <ExternalLink href="https://example.com/">external link</ExternalLink> opens in a new tab; an{' '}
        <ExternalLink href="data:text/html,hello">unsafe one</ExternalLink> is plain text.
      </p>
      <Disclosure title="Technical diagnostic">TypeError: the feed is empty</Disclosure>
      <ErrorBox>The password is too short.</ErrorBox>
      <Row>
        <Tag>Pro</Tag>
        <Tag variant="success">Verified</Tag>
        <Tag variant="danger">Expired</Tag>
        <Tag variant="solid">Featured</Tag>
      </Row>
      <Row>
        <IconDisc icon={Inbox} />
        <IconDisc icon={Inbox} variant="accent" />
        <IconDisc icon={Inbox} variant="success" />
        <IconDisc icon={Inbox} variant="danger" />
      </Row>
      <Card title="Activity" text="The past month" aside={<Tag>Africa</Tag>}>
        <FigureTiles figures={{ Tips: '12', Purchases: '3', Payouts: '1' }} />
      </Card>
      <Figures>
        <Figure label="Amount">₦5,000</Figure>
        <Figure label="Creator receives" highlight>
          ₦4,500
        </Figure>
      </Figures>
      <SkeletonRows label="Loading people" count={2} />
      <Skeleton className="h-40 rounded-media" />
      <EmptyState icon={Inbox} title="No messages yet" action={<Button variant="accent">Find people</Button>}>
        Say hello to somebody whose work you love.
      </EmptyState>
    </Section>
  );
}
