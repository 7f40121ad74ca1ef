import { Play } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { cx, MediaThumb, Spinner } from '#/client/kit/index.ts';
import { VIDEO_NAME } from '#/services/lib/index.ts';
import { isOwn } from '../chatMessage.ts';
import { openTool } from '../thread/thread.ts';
import { VideoNoteBubble, VoiceNoteBubble } from '../tools/index.ts';
import { OfferCard, PaymentCard, ViewOnceBubble } from './LocalCards.tsx';
import { type BubbleProps, Meta, surfaceOf, Tappable, TextLine, viewMedia } from './parts.tsx';

/** Chooses the body of a message. The kind is tested before the URLs, because voice notes and stickers carry an `imageUrl` too. */
export function Bubble({ isSelected, ...props }: BubbleProps & { isSelected: boolean }) {
  const { thread, message } = props;
  const { type, url, imageUrl, videoUrl, statusStory } = message;
  const unframed = (body: ReactNode) => (
    <>
      {body}
      <Meta {...props} className="mx-2.5 mt-0.5 mb-1.5 text-soft" />
    </>
  );

  if (type === 'disappearing_media') return <ViewOnceBubble {...props} />;
  if (type === 'locked_offer') return <OfferCard {...props} />;
  if (type === 'tip' || type === 'subscription') return <PaymentCard {...props} />;
  if (type === 'video_note') return unframed(<VideoNoteBubble message={message} isMe={isOwn(message)} />);
  if (type === 'audio') return unframed(<VoiceNoteBubble message={message} isMe={isOwn(message)} />);

  const mediaUrl = imageUrl ?? videoUrl ?? url;
  if (type === 'sticker' && mediaUrl) {
    return unframed(
      <Tappable {...props} onTap={() => openTool(thread, { kind: 'sticker', url: mediaUrl })} className="rounded-card">
        <img src={mediaUrl} alt="Sticker" loading="lazy" className="size-32 rounded-card object-contain" />
      </Tappable>,
    );
  }
  if (mediaUrl) return <MediaBubble {...props} url={mediaUrl} />;
  if (type === 'status_reaction' || type === 'status_reply' || statusStory) return <StatusBubble {...props} />;
  return <TextLine {...props} className={cx(surfaceOf(message), 'px-3.5 py-2', isSelected && 'ring-2 ring-white/70')} />;
}

const MAX_WIDTH = 256;
const MAX_HEIGHT = 352;

/** The width divided by the height, if the URL of a photo contains its size. */
function ratioIn(url: string): number | undefined {
  const [, width, height] = /_(\d+)x(\d+)\.\w+(\?|$)/.exec(url) ?? [];
  return Number(width) / Number(height) || undefined;
}

function MediaBubble({ url, ...props }: BubbleProps & { url: string }) {
  const { thread, message } = props;
  const isVideo = message.type === 'video' || Boolean(message.videoUrl);
  const isSending = message.status === 'sending';
  // Known before the picture loads, because one that grew then would move the messages that are being read.
  const [localRatio, setLocalRatio] = useState(1);
  const ratio = Math.min(2, Math.max(0.5, ratioIn(url) ?? localRatio));
  const fit = cx('size-full', message.type === 'gif' ? 'object-contain' : 'object-cover');
  return (
    <div style={{ width: Math.min(MAX_WIDTH, MAX_HEIGHT * ratio) }} className={cx(surfaceOf(message), 'relative overflow-hidden')}>
      <Tappable
        {...props}
        label={isVideo ? 'Play video' : 'View photo'}
        onTap={() => viewMedia(thread, message, url, isVideo)}
        style={{ aspectRatio: ratio }}
        className="relative block w-full bg-card -outline-offset-4"
      >
        {/* The fragment makes phones show a frame without playing the video. */}
        {isVideo ? (
          <video src={`${url}#t=0.1`} muted playsInline preload="metadata" className={fit} />
        ) : (
          <img
            src={url}
            alt=""
            loading="lazy"
            onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) =>
              url.startsWith('blob:') && setLocalRatio(naturalWidth / naturalHeight || 1)
            }
            className={fit}
          />
        )}
        {(isVideo || isSending) && (
          <span className="glass absolute inset-0 m-auto grid size-12 place-items-center rounded-full text-white">
            {isSending ? <Spinner size={20} /> : <Play aria-hidden size={20} className="ml-0.5 fill-white" />}
          </span>
        )}
      </Tappable>
      {message.text ? (
        <TextLine {...props} className="px-3.5 py-2" />
      ) : (
        <Meta {...props} className="glass pointer-events-none absolute right-2 bottom-2 rounded-full px-2 py-2.5 text-white" />
      )}
    </div>
  );
}

function StatusBubble(props: BubbleProps) {
  const { thread, message } = props;
  const { statusStory: story, emoji } = message;
  const isVideo = story?.mediaType === 'video' || VIDEO_NAME.test(story?.mediaUrl ?? '');
  return (
    <div className={cx(surfaceOf(message), 'w-52 overflow-hidden')}>
      {story && (
        <Tappable
          {...props}
          onTap={() => viewMedia(thread, message, story.mediaUrl, isVideo, story.creatorName)}
          className="relative block w-full text-white"
        >
          <MediaThumb src={story.mediaUrl} kind={isVideo ? 'video' : 'image'} className="h-44" />
          <span className="glass absolute top-2.5 left-2.5 rounded-full px-2 py-0.5 text-2xs font-bold">Status</span>
          <span className="shade-up absolute inset-x-0 bottom-0 pt-6 pb-2 text-xs font-semibold">Tap to view status</span>
        </Tappable>
      )}
      {emoji && (
        <p className="flex items-center gap-2 px-3.5 pt-2 text-sm font-semibold">
          <span className="text-2xl">{emoji}</span>
          Reacted to status
        </p>
      )}
      <TextLine {...props} className={cx('px-3.5 pb-2', !emoji && 'pt-2')} />
    </div>
  );
}
