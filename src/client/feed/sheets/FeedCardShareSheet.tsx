import { CircleDashed, Link, MessageSquare, Send, Share2 } from 'lucide-react';
import { useState } from 'react';
import { DemoNote, type Icon, PersonLine, SearchField, Sheet } from '#/client/kit/index.ts';
import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import { CREATORS } from '#/services/demo/creators.ts';
import { formatHandle, notAvailable, textFilter } from '#/services/lib/index.ts';
import { copyPostLink, type ShareTarget, sharePost } from './sharePost.ts';
import type { CardSheetProps } from './types.ts';

const PEOPLE = Object.values(CREATORS).filter(({ id }) => id !== DEMO_ACCOUNT.id);

const WhatsAppIcon: Icon = ({ size = 24 }) => (
  <svg viewBox="0 0 24 24" width={size} height={size} aria-hidden fill="none" stroke="currentColor" strokeWidth="2" strokeLinejoin="round">
    <path d="M3 21l1.6-4.6A9 9 0 1 1 7.9 19.7z" />
    <path
      d="M9 8.2c.4-.5 1-.4 1.2.1l.5 1.2c.1.3 0 .6-.2.8l-.4.5c.6 1.3 1.7 2.4 3 3l.6-.4c.2-.2.5-.3.8-.1l1.1.6c.5.2.5.8.1 1.2-.7.8-1.7 1-2.7.6-2.3-.9-4.1-2.7-4.9-4.9-.3-1 .1-1.9.9-2.6z"
      fill="currentColor"
      stroke="none"
    />
  </svg>
);

const TARGETS: { name: string; icon: Icon; target: ShareTarget | 'link' }[] = [
  { name: 'Share via...', icon: Share2, target: 'External apps' },
  { name: 'Copy link', icon: Link, target: 'link' },
  { name: 'WhatsApp', icon: WhatsAppIcon, target: 'WhatsApp' },
  { name: 'Messages', icon: MessageSquare, target: 'Messages' },
  { name: 'Stories', icon: CircleDashed, target: 'Stories' },
];

export function FeedCardShareSheet(props: CardSheetProps) {
  const { open, onClose } = props;
  const [shareSearch, setShareSearch] = useState('');
  const matches = textFilter(shareSearch);
  const found = PEOPLE.filter(({ name, username }) => matches(name, formatHandle(username)));

  const close = () => {
    setShareSearch('');
    onClose();
  };

  return (
    <Sheet
      open={open}
      onClose={close}
      title="Share Post"
      closeLabel="Close"
      header={<SearchField label="Search people" placeholder="Search people..." value={shareSearch} onChange={setShareSearch} />}
      footer={
        <div className="scroll-row -mx-5 justify-between px-5">
          {TARGETS.map(({ name, icon: IconComponent, target }) => (
            <button
              key={name}
              type="button"
              onClick={() => (target === 'link' ? copyPostLink(props) : sharePost(props, target))}
              className="flex flex-1 flex-col items-center gap-1.5 text-xs font-semibold whitespace-nowrap text-soft transition-transform active:scale-95 max-[21rem]:min-w-18 max-[21rem]:px-1"
            >
              <span className="grid size-12 place-items-center rounded-full bg-card text-white ring-1 ring-hairline">
                <IconComponent aria-hidden size={21} />
              </span>
              {name}
            </button>
          ))}
        </div>
      }
    >
      <DemoNote className="mb-2">Demonstration: these are sample people. Copy the link to send this post.</DemoNote>
      <ul aria-label="People" className="h-64 overflow-y-auto overscroll-contain">
        {found.map(({ id, name, username, avatar }) => (
          <li key={id}>
            <button
              type="button"
              onClick={() => notAvailable('send')}
              className="flex w-full items-center gap-3 rounded-card py-1.5 pr-1 text-left hover:bg-white/4"
            >
              <PersonLine name={name} handle={username} avatar={avatar} avatarSize={40} className="flex-1" />
              <Send aria-hidden size={18} className="text-muted" />
            </button>
          </li>
        ))}
        {found.length === 0 && <li className="py-8 text-center text-muted">No creators found matching &quot;{shareSearch}&quot;</li>}
      </ul>
    </Sheet>
  );
}
