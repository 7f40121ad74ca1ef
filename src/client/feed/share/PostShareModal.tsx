/*
 * Shows the share sheet of one post: a row of sample people and two rows of actions. Each action
 * is a plain record with a label, an icon and a function, and the rows turn these into buttons. An
 * action either does its work and closes the sheet, says that it is not available and leaves the
 * sheet open, or, for a report, swaps this sheet for the report sheet. The caller owns the open
 * state and the download; only the switch to reporting is kept here.
 */
import { CircleDashed, CircleHelp, CirclePlus, Download, EyeOff, Flag, Link, MessageCircle, MessageSquare, Repeat2 } from 'lucide-react';
import { useState } from 'react';
import { ReportSheet } from '#/client/common/ReportSheet.tsx';
import { Avatar, cx, DemoNote, type Icon, Sheet } from '#/client/kit/index.ts';
import { DEMO_ACCOUNT } from '#/services/demo/account.ts';
import { CREATORS } from '#/services/demo/creators.ts';
import { copyAndNotify, notAvailable, notify, type ShareChannel, shareVia } from '#/services/lib/index.ts';
import { repostPost } from '#/services/state/engagement/localPosts.ts';
import { requireAccount } from '#/services/state/onboarding.ts';
import type { OpenedPost } from '#/services/state/overlays.ts';
import { originalId } from '#/services/state/posts.ts';
import { postUnwanted } from '../card/cardState.ts';
import { linkTo, sharedPost } from '../card/linkTo.ts';
import { markUnwanted } from '../card/unwantedPosts.ts';

/**
 * An id that is missing from the demo creators gets the demo account's picture instead of a broken
 * image.
 */
const avatarOf = (id: string): string => CREATORS[id]?.avatar ?? DEMO_ACCOUNT.avatar;

/**
 * The names also serve as React keys in the list, so each must be different.
 */
const sampleRecipients = [
  { name: 'Zainab Bello', avatar: avatarOf('zainab_cooks'), online: true },
  { name: 'Tobi Ade', avatar: avatarOf('tobi_plays'), online: true },
  { name: 'LAGOS EATS', avatar: '/demo/jollof.jpg', online: true },
  { name: 'ACCRA K...', avatar: '/demo/football.jpg', online: false },
  { name: 'amara_24', avatar: DEMO_ACCOUNT.avatar, online: true },
  { name: 'Lindi...', avatar: avatarOf('lindiwe_moves'), online: true },
];

/**
 * A button's look and behaviour in one record, so adding an action to the sheet takes only another
 * entry in one of the lists below.
 */
interface Action {
  label: string;
  icon: Icon;
  run(): void;
  /** Uses the accent colour. */
  isPrimary?: boolean;
  iconClassName?: string;
}

/**
 * The icon is renamed on the way in because JSX treats only capitalised names as components.
 */
const ActionButton = ({ label, icon: ActionIcon, run, isPrimary = false, iconClassName }: Action) => (
  <button
    type="button"
    onClick={run}
    className={cx(
      'flex flex-col items-center gap-2 px-1 text-center text-xs font-semibold transition-transform duration-150 active:scale-95',
      isPrimary ? 'text-amber' : 'text-soft',
    )}
  >
    <span
      className={cx(
        'grid size-13 place-items-center rounded-full',
        isPrimary ? 'accent' : 'bg-card text-white ring-1 ring-hairline ring-inset',
      )}
    >
      <ActionIcon aria-hidden size={22} className={iconClassName} />
    </span>
    {label}
  </button>
);

/**
 * Five columns hold five actions in one line. With large text there are four, so the fifth wraps
 * to a second line. Labels are used as keys and must differ within a row.
 */
const ActionRow = ({ actions }: { actions: Action[] }) => (
  <div className="-mx-5 grid grid-cols-5 gap-y-4 border-t border-hairline px-3 py-4 select-none last:pb-0 large-text:grid-cols-4 large-text:*:px-0">
    {actions.map((action) => (
      <ActionButton key={action.label} {...action} />
    ))}
  </div>
);

interface PostShareModalProps {
  isOpen?: boolean;
  post: OpenedPost | null | undefined;
  onClose(): void;
  /** Starts the export of the post's media. A prop because the export runner belongs to the shell. */
  onStartDownload(post: OpenedPost): void;
}

/** The "Send to" sheet with the share actions for a post or reel. */
export default function PostShareModal({ isOpen = true, post, ...props }: PostShareModalProps) {
  // Without a post nothing is mounted, so the hooks and actions below can rely on having one.
  // Going from a post to none also discards the reporting state.
  return post && <SendToSheet {...props} post={post} isOpen={isOpen} />;
}

function SendToSheet(props: PostShareModalProps & { post: OpenedPost }) {
  const { isOpen, post, onClose, onStartDownload } = props;
  const [isReporting, setIsReporting] = useState(false);

  // For actions that are finished once they have been announced.
  const notifyAndClose = (text: string, kind: 'success' | 'gold' = 'success') => {
    notify(text, kind);
    onClose();
  };
  const copyLink = async () => {
    // The sheet closes only if copying worked; otherwise it stays open for another try or another
    // channel.
    if (await copyAndNotify(linkTo(post), 'Link copied to clipboard!', 'Failed to copy link')) onClose();
  };
  // The label is what the user reads and the channel is what the share helper expects. They can
  // differ, as with "Message" and "Messages".
  const openIn = (label: string, channel: ShareChannel) => {
    shareVia(channel, sharedPost(post));
    notifyAndClose(`Opening ${label}...`);
  };
  // Shared by the sample people, Status and Add to Story. It does not close the sheet, so another
  // action can still be chosen.
  const refuse = () => notAvailable('send');
  const repost = () => {
    // Without an account the sheet stays open and nothing is reposted.
    if (!requireAccount('Sign in to repost.')) return;
    repostPost(post);
    notifyAndClose('Post reposted!');
  };

  const shareActions: Action[] = [
    { label: 'Repost', icon: Repeat2, run: repost, isPrimary: true },
    { label: 'Copy link', icon: Link, run: copyLink },
    { label: 'WhatsApp', icon: MessageCircle, run: () => openIn('WhatsApp', 'WhatsApp') },
    { label: 'Status', icon: CircleDashed, run: refuse },
    { label: 'Message', icon: MessageSquare, run: () => openIn('Message', 'Messages') },
  ];
  const otherActions: Action[] = [
    { label: 'Report', icon: Flag, run: () => setIsReporting(true) },
    {
      label: 'Not interested',
      icon: EyeOff,
      // Nothing here is awaited, so the sheet closes and the message appears without waiting for
      // an answer.
      run() {
        markUnwanted(post);
        postUnwanted.send(post.id);
        notifyAndClose("We'll show fewer posts like this.");
      },
    },
    {
      label: 'Save video',
      icon: Download,
      // The sheet is closed before the export starts. The post is still at hand afterwards because
      // this function holds it from the render.
      run() {
        onClose();
        onStartDownload(post);
      },
      isPrimary: true,
      iconClassName: 'animate-bounce',
    },
    { label: 'Add to Story', icon: CirclePlus, run: refuse },
    {
      label: 'Why this post',
      icon: CircleHelp,
      // The reason is a fixed text and the same for each post; nothing is looked up.
      run: () => notifyAndClose('Recommended based on your interest in Trending Creators.', 'gold'),
    },
  ];

  // The two sheets are siblings and are never open together: while reporting, the first is hidden
  // but stays mounted, so its state survives.
  return (
    <>
      <Sheet open={Boolean(isOpen) && !isReporting} onClose={onClose} title="Send to" closeLabel="Close">
        <DemoNote className="mb-3">Demonstration: these are sample people. Only you see a repost, until your feed reloads.</DemoNote>
        <div className="scroll-row -mx-5 gap-2 px-5 pb-4">
          {sampleRecipients.map(({ name, avatar, online }) => (
            <button
              key={name}
              type="button"
              onClick={refuse}
              className="flex w-18 shrink-0 flex-col items-center gap-2 text-xs font-semibold text-soft transition-transform duration-150 active:scale-95"
            >
              <Avatar src={avatar} size={56} online={online} />
              <span dir="auto" className="w-full truncate">
                {name}
              </span>
            </button>
          ))}
        </div>
        <ActionRow actions={shareActions} />
        <ActionRow actions={otherActions} />
      </Sheet>
      <ReportSheet
        open={isReporting}
        onClose={() => {
          // Both calls are needed. Leaving a report closes the whole modal instead of returning to
          // the share actions, and without the reset the report sheet would still be open if the
          // caller keeps this component mounted.
          setIsReporting(false);
          onClose();
        }}
        contentId={originalId(post)}
        successMessage={() => 'Report submitted. Thank you.'}
      />
    </>
  );
}
