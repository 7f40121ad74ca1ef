/*
 * Shows toasts, a menu and three overlays that can be open together, followed by the dismissal
 * demo. One list of names decides which overlays are shown: show appends a name, hide removes it,
 * and each overlay looks for its own. Overlays open one another, such as the dialog from the
 * sheet's Send button or the sheet from the full screen's Forgot button. They sit inside a div
 * that counts clicks, because React events bubble along the component tree, even out of a portal.
 */
import { Ban, Flag, Link, MoreHorizontal, Send, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { notAvailable, notify, type ToastKind } from '#/services/lib/index.ts';
import { Button, Chips, Dialog, Field, FullScreen, IconButton, Menu, PersonLine, PinPad, Sheet } from '../index.ts';
import { DismissalDemo } from './DismissalDemo.tsx';
import { Row, Section } from './Section.tsx';

/**
 * Pairs of kind and message; notify takes them the other way round. The kind is also the button's
 * key and caption, so each may appear once.
 */
const TOASTS: [ToastKind, string][] = [
  ['success', 'Post published'],
  ['gold', 'Amara got your ₦2,000 tip'],
  ['info', 'This clip has no sound'],
  ['error', 'Could not send the message. Please try again.'],
];

export function OverlaysSection() {
  // A list rather than one name, so that overlays can stack: the Sheet button and then Send give
  // ['sheet', 'dialog'], and closing the dialog leaves ['sheet'] with the sheet still open.
  const [open, setOpen] = useState<string[]>([]);
  const [sort, setSort] = useState('top');
  // Kept here rather than in the sheet, and not cleared by hide, so a half-written comment is
  // still there when the sheet opens again.
  const [text, setText] = useState('');
  const [pin, setPin] = useState('');
  // The buttons that open the overlays lie in the counting div too, so the number to compare
  // against is the one after opening.
  const [clicks, setClicks] = useState(0);
  // Returns a handler, so calling show('sheet') during render opens nothing until the click. The
  // updater form works on the latest list, so calls in the same batch do not overwrite each other.
  const show = (name: string) => () => setOpen((now) => [...now, name]);
  // Removes every entry with the name, so one close is enough even after the same overlay was
  // opened twice: ['dialog', 'dialog'] becomes [].
  const hide = (name: string) => () => setOpen((now) => now.filter((other) => other !== name));
  return (
    <Section title="Overlays and toasts">
      <Row>
        {TOASTS.map(([kind, message]) => (
          <Button key={kind} size="small" onClick={() => notify(message, kind)}>
            {kind}
          </Button>
        ))}
        <Button size="small" onClick={() => notAvailable()}>
          not available
        </Button>
      </Row>
      {/* biome-ignore lint/a11y: counts clicks, to show that none bubble out of the overlays */}
      <div onClick={() => setClicks((count) => count + 1)}>
        <Row>
          <Button onClick={show('sheet')}>Sheet</Button>
          <Button onClick={show('dialog')}>Dialog</Button>
          <Button onClick={show('screen')}>Full screen</Button>
          <Menu
            trigger={<IconButton label="More" icon={MoreHorizontal} variant="soft" />}
            items={[
              { label: 'Copy link', icon: Link, onSelect: () => notify('Link copied') },
              { label: 'Mute', icon: Ban, onSelect: () => notify('Muted'), disabled: true },
              { label: 'Report', icon: Flag, onSelect: show('dialog') },
              { label: 'Delete', icon: Trash2, onSelect: show('dialog'), danger: true },
            ]}
          />
          <span data-clicks>{clicks}</span>
        </Row>
        <Sheet
          open={open.includes('sheet')}
          onClose={hide('sheet')}
          title="318 comments"
          size="full"
          header={
            <Chips
              label="Order"
              value={sort}
              onChange={setSort}
              options={[
                { value: 'top', label: 'Top' },
                { value: 'new', label: 'Newest' },
              ]}
            />
          }
          footer={
            <div className="flex items-center gap-2">
              <Field
                label="Comment"
                labelHidden
                variant="pill"
                placeholder="Add a comment..."
                value={text}
                onChange={setText}
                className="flex-1"
              />
              <IconButton label="Send" icon={Send} variant="accent" onClick={show('dialog')} />
            </div>
          }
        >
          <div className="grid gap-4">
            {['Zainab Bello', 'Tobi Ade', 'Kwame Mensah', 'Nneka Obi', 'Sipho Dube', 'Amara Okafor', 'Lindiwe Zulu', 'Yaw Boateng'].map(
              (name) => (
                <PersonLine
                  key={name}
                  name={name}
                  handle={name.split(' ')[0]?.toLowerCase()}
                  time="1h"
                  detail="That talking drum at the end!"
                >
                  <Menu
                    trigger={<IconButton label="More" icon={MoreHorizontal} />}
                    items={[{ label: 'Reply', icon: Send, onSelect: show('dialog') }]}
                  />
                </PersonLine>
              ),
            )}
          </div>
        </Sheet>
        <FullScreen open={open.includes('screen')} onClose={hide('screen')} title="Tip Amara" glow>
          <p className="py-6 text-center text-5xl font-extrabold text-white tabular-nums">
            <span className="align-top text-2xl text-amber">₦</span>2,000
          </p>
          <PinPad
            label="Enter your wallet PIN"
            value={pin}
            onChange={setPin}
            extraKey={
              <Button variant="quiet" onClick={show('sheet')}>
                Forgot?
              </Button>
            }
          />
        </FullScreen>
        <Dialog
          open={open.includes('dialog')}
          onClose={hide('dialog')}
          title="Delete this post?"
          actions={
            <>
              <Button onClick={hide('dialog')}>Keep it</Button>
              <Button variant="danger" onClick={hide('dialog')}>
                Delete
              </Button>
            </>
          }
        >
          You have ten seconds to change your mind.
        </Dialog>
      </div>
      <DismissalDemo />
    </Section>
  );
}
