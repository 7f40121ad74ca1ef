import { CircleDashed, CircleHelp, CirclePlus, Download, EyeOff, Flag, Link, MessageCircle, MessageSquare, Repeat2 } from 'lucide-react';
import { useState } from 'react';
import { ReportSheet } from '#/client/common/ReportSheet.tsx';
import { Avatar, cx, type Icon, Sheet } from '#/client/kit/index.ts';
import { CREATORS, DEMO_ACCOUNT } from '#/services/demo/creators.ts';
import { copyText, type ShareChannel, shareVia } from '#/services/lib/index.ts';
import type { FeedPost, ReelItem } from '#/services/records.ts';
import { postUnwanted } from '../card/cardState.ts';
import { linkTo, sharedPost } from '../card/linkTo.ts';
import { trackEngagement } from '../card/trackEngagement.ts';
import type { AddToast } from '../types.ts';

const face = (id: string): string => CREATORS[id]?.avatar ?? DEMO_ACCOUNT.avatar;

const sampleRecipients = [
  { name: 'Zainab Bello', avatar: face('zainab_cooks'), online: true },
  { name: 'Tobi Ade', avatar: face('tobi_plays'), online: true },
  { name: 'LAGOS EATS', avatar: '/demo/jollof.jpg', online: true },
  { name: 'ACCRA K...', avatar: '/demo/football.jpg', online: false },
  { name: 'amara_24', avatar: DEMO_ACCOUNT.avatar, online: true },
  { name: 'Lindi...', avatar: face('lindiwe_moves'), online: true },
];

interface Deed {
  label: string;
  icon: Icon;
  run(): void;
  /** Stands out from its row. */
  isMain?: boolean;
  iconLook?: string;
}

const DeedButton = ({ label, icon: Sign, run, isMain = false, iconLook }: Deed) => (
  <button
    type="button"
    onClick={run}
    className={cx(
      'flex flex-col items-center gap-2 px-1 text-center text-xs font-semibold transition-transform duration-150 active:scale-95',
      isMain ? 'text-amber' : 'text-soft',
    )}
  >
    <span
      className={cx(
        'grid size-13 place-items-center rounded-full',
        isMain ? 'accent' : 'bg-card text-white ring-1 ring-hairline ring-inset',
      )}
    >
      <Sign aria-hidden size={22} className={iconLook} />
    </span>
    {label}
  </button>
);

const DeedRow = ({ deeds }: { deeds: Deed[] }) => (
  <div className="-mx-5 grid grid-cols-5 border-t border-hairline px-3 py-4 select-none last:pb-0">
    {deeds.map((deed) => (
      <DeedButton key={deed.label} {...deed} />
    ))}
  </div>
);

type SharedPost = FeedPost | ReelItem;

interface PostShareModalProps {
  isOpen?: boolean;
  post: SharedPost | null | undefined;
  onClose(): void;
  /** Begins the export of the clip. */
  onStartDownload(post: SharedPost): void;
  onAddToast: AddToast;
  onRepost?(post: SharedPost): void;
}

/** "Send to": everything that can be done with one post or reel outside of its card. */
export default function PostShareModal({ isOpen = true, post, ...props }: PostShareModalProps) {
  return post && <SendToSheet {...props} post={post} isOpen={isOpen} />;
}

function SendToSheet(props: PostShareModalProps & { post: SharedPost }) {
  const { isOpen, post, onClose, onStartDownload, onAddToast, onRepost } = props;
  const [isReporting, setIsReporting] = useState(false);

  const say = (text: string, kind: 'success' | 'gold' = 'success') => {
    onAddToast(text, kind);
    onClose();
  };
  const copyLink = async () => {
    try {
      await copyText(linkTo(post));
    } catch {
      return onAddToast('Failed to copy link', 'gold');
    }
    say('Link copied to clipboard!');
  };
  const openIn = (label: string, road: ShareChannel) => {
    shareVia(road, sharedPost(post));
    say(`Opening ${label}...`);
  };

  const ways: Deed[] = [
    { label: 'Copy link', icon: Link, run: copyLink },
    { label: 'WhatsApp', icon: MessageCircle, run: () => openIn('WhatsApp', 'WhatsApp') },
    { label: 'Status', icon: CircleDashed, run: () => say('Opening Status...') },
    { label: 'Message', icon: MessageSquare, run: () => openIn('Message', 'Messages') },
  ];
  if (onRepost) {
    const repost = () => {
      onRepost(post);
      say('Post reposted!');
    };
    ways.unshift({ label: 'Repost', icon: Repeat2, run: repost, isMain: true });
  }
  const more: Deed[] = [
    { label: 'Report', icon: Flag, run: () => setIsReporting(true) },
    {
      label: 'Not interested',
      icon: EyeOff,
      run() {
        trackEngagement(post, 'feed_not_interested', { creatorId: undefined });
        postUnwanted.send(post.id);
        say("We'll show fewer posts like this.");
      },
    },
    {
      label: 'Save video',
      icon: Download,
      run() {
        onClose();
        onStartDownload(post);
      },
      isMain: true,
      iconLook: 'animate-bounce',
    },
    { label: 'Add to Story', icon: CirclePlus, run: () => say('Added to your status story!') },
    {
      label: 'Why this post',
      icon: CircleHelp,
      run: () => say('Recommended based on your interest in Trending Creators.', 'gold'),
    },
  ];

  return (
    <>
      <Sheet open={Boolean(isOpen) && !isReporting} onClose={onClose} title="Send to" closeLabel="Close">
        <div className="scroll-row -mx-5 gap-2 px-5 pb-4">
          {sampleRecipients.map(({ name, avatar, online }) => (
            <button
              key={name}
              type="button"
              onClick={() => say(`Sent post to ${name}!`)}
              className="flex w-18 shrink-0 flex-col items-center gap-2 text-xs font-semibold text-soft transition-transform duration-150 active:scale-95"
            >
              <Avatar src={avatar} size={56} online={online} />
              <span className="w-full truncate">{name}</span>
            </button>
          ))}
        </div>
        <DeedRow deeds={ways} />
        <DeedRow deeds={more} />
      </Sheet>
      <ReportSheet
        open={isReporting}
        onClose={() => {
          setIsReporting(false);
          onClose();
        }}
        contentId={post.id}
        thanks={() => 'Report submitted. Thank you.'}
      />
    </>
  );
}
