import { Film, ImagePlus } from 'lucide-react';
import { Button, Field, PersonLine, Sheet, useFormText } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';
import { quotePost } from '#/services/state/engagement/localPosts.ts';
import { PostThumb } from '../card/PostThumb.tsx';
import { LocalPostNote } from '../LocalPostNote.tsx';
import { useQuoteMedia } from '../useQuoteMedia.ts';
import type { CardSheetProps } from './types.ts';

const SAMPLE_VIDEO = '/vedur_uzidu_zez_oz.mp4';

/** Composes a quote post. The attachment is kept when the sheet is dismissed; the text is cleared on each opening. */
export function QuoteComposer({ open, onClose, post, creator }: CardSheetProps) {
  const [text, setText] = useFormText(open);
  const { media, attach, attachFile, handOver } = useQuoteMedia();

  const publish = () => {
    if (!text.trim()) return notify('Please write some commentary to publish your quote!', 'error');
    onClose();
    quotePost(post, text, media?.url, media?.type ?? 'image');
    handOver();
  };

  return (
    <Sheet
      open={open}
      onClose={onClose}
      title="Create Quote Post"
      closeLabel="Close"
      footer={
        <div className="flex gap-3 *:flex-1">
          <Button
            onClick={() => {
              attach();
              onClose();
            }}
          >
            Cancel
          </Button>
          <Button variant="accent" onClick={publish}>
            Publish Quote
          </Button>
        </div>
      }
    >
      <LocalPostNote className="mb-4" />
      <Field
        label="Add your perspective"
        rows={3}
        placeholder="Add your thoughts/opinion above this post..."
        value={text}
        onChange={setText}
      />
      <div className="mt-5 mb-2 flex items-center justify-between text-sm font-semibold text-soft">
        Attach Media (Video or Image)
        {media && (
          <button type="button" onClick={() => attach()} className="touch-target font-bold text-red-soft">
            Remove Media
          </button>
        )}
      </div>
      {media ? (
        <div className="h-36 overflow-hidden rounded-card bg-card">
          {media.type === 'video' ? (
            <video src={media.url} controls playsInline className="size-full object-contain" />
          ) : (
            <img src={media.url} alt="Attached media" className="size-full object-contain" />
          )}
        </div>
      ) : (
        <div className="flex gap-2.5 *:flex-1">
          <AttachButton icon={ImagePlus} text="Upload Photo or Video" onClick={() => attachFile('image/*,video/*')} />
          <AttachButton icon={Film} text="Attach Video" onClick={() => attach({ url: SAMPLE_VIDEO, type: 'video' })} />
        </div>
      )}
      <p className="mt-5 mb-2 text-sm font-semibold text-soft">Quoting original post:</p>
      <Original post={post} creator={creator} />
    </Sheet>
  );
}

function AttachButton({ icon: IconComponent, text, onClick }: { icon: typeof Film; text: string; onClick(): void }) {
  return (
    <button
      type="button"
      onClick={onClick}
      className="flex flex-col items-center gap-2 rounded-card border border-dashed border-white/15 px-3 py-4 text-sm font-semibold text-white transition-colors hover:bg-white/4"
    >
      <IconComponent aria-hidden size={22} className="text-amber" />
      {text}
    </button>
  );
}

function Original({ post, creator }: Pick<CardSheetProps, 'post' | 'creator'>) {
  return (
    <div className="rounded-card bg-card p-3.5">
      <PersonLine
        name={creator.name}
        avatar={creator.avatar}
        verified={creator.isVerified}
        detail={post.location || undefined}
        avatarSize={32}
      />
      {post.caption && (
        <p dir="auto" className="mt-2 line-clamp-2 text-sm">
          {post.caption}
        </p>
      )}
      <PostThumb post={post} alt="Media preview" className="mt-2.5 h-28 rounded-card" />
    </div>
  );
}
