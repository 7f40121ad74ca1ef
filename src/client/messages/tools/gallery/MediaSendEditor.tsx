import { ArrowUp, Download, Pause, Pencil, Play, RotateCw, Smile, Type, X } from 'lucide-react';
import { type FormEvent, useRef, useState } from 'react';
import { Button, cx, DemoNote, Field, FullScreen, type Icon, IconButton, useObjectUrl } from '#/client/kit/index.ts';
import { downloadFile, notAvailable, notify } from '#/services/lib/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import { PhotoGlow } from '../PhotoGlow.tsx';
import ExpressionPicker from '../picker/ExpressionPicker.tsx';
import { ViewOnceToggle } from '../ViewOnceToggle.tsx';
import { HdToggle } from './HdToggle.tsx';
import { useEditedPhoto } from './photoEdits.ts';
import { TrimStrip } from './TrimStrip.tsx';

export interface EditorResult {
  /** The photo with its edits, or the video as it was. */
  file: File;
  caption: string;
  isDisappearing: boolean;
}

const NO_EDITS = { rotation: 0, text: '', emoji: '' };

interface MediaSendEditorProps {
  isOpen: boolean;
  mediaItem: { type: 'image' | 'video'; file: File };
  initialCaption: string;
  recipientName: string;
  allowDisappearing: boolean;
  onClose(): void;
  onSend(result: EditorResult): void;
}

/** Edits one file before it is sent. A video's edits are only a preview. */
export function MediaSendEditor({
  isOpen,
  mediaItem,
  initialCaption,
  recipientName,
  allowDisappearing,
  onClose,
  onSend,
}: MediaSendEditorProps) {
  const { type, file } = mediaItem;
  const [caption, setCaption] = useState(initialCaption);
  const [isDisappearing, setIsDisappearing] = useState(false);
  const [rotation, setRotation] = useState(0);
  const [textOverlay, setTextOverlay] = useState('');
  const [stickerEmoji, setStickerEmoji] = useState('');
  const [panel, setPanel] = useState<'text' | 'emoji'>();
  const isPhoto = type === 'image';
  const photo = useEditedPhoto(file, isPhoto ? { rotation, text: textOverlay, emoji: stickerEmoji } : NO_EDITS);
  const url = useObjectUrl(photo.file);
  const closePanel = () => setPanel(undefined);
  const togglePanel = (name: typeof panel) => setPanel(panel === name ? undefined : name);

  const download = () => {
    downloadFile(photo.file, photo.file.name);
    notify('Saved to device camera roll');
  };
  const rotate = () => {
    setRotation((rotation + 90) % 360);
    notify('Rotated image 90 degrees', 'gold', { subject: 'editor' });
  };
  const addEmoji = (emoji: string) => {
    setStickerEmoji(emoji);
    closePanel();
    notify(`Added sticker overlay ${emoji}`, 'gold', { subject: 'editor' });
  };
  const send = (event: FormEvent) => {
    event.preventDefault();
    // The form stays on screen while the editor fades out.
    if (!isOpen || !photo.isReady) return;
    triggerHaptic('send_msg');
    onSend({ file: photo.file, caption: caption.trim(), isDisappearing });
  };

  return (
    <FullScreen open={isOpen} onClose={onClose} bare title="Edit media">
      <div className="flex h-full flex-col pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)]">
        <header className="flex items-center p-2">
          <IconButton label="Cancel" icon={X} onClick={onClose} className="mr-auto" />
          <Tool label="Download to device" icon={Download} onClick={download} />
          <HdToggle />
          <Tool label="Rotate Image" icon={RotateCw} isActive={rotation !== 0} onClick={rotate} />
          <Tool
            label="Add Sticker / Emoji"
            icon={Smile}
            isActive={panel === 'emoji' || stickerEmoji !== ''}
            onClick={() => togglePanel('emoji')}
          />
          <Tool
            label="Add Text Overlay"
            icon={Type}
            isActive={panel === 'text' || textOverlay !== ''}
            onClick={() => togglePanel('text')}
          />
          <Tool label="Draw / Markup" icon={Pencil} onClick={() => notAvailable()} />
        </header>
        {type === 'video' && url && <TrimStrip url={url} file={file} />}
        <div className="relative mx-2 flex min-h-0 flex-1 items-center justify-center overflow-hidden rounded-sheet bg-panel [container-type:size]">
          {isPhoto ? (
            <>
              <PhotoGlow url={url} />
              <img alt={file.name} src={url} className="relative size-full object-contain" />
            </>
          ) : (
            // The stage is a size container, so that a quarter turn can swap the two sides.
            <LoopingVideo
              src={url}
              style={{ rotate: `${rotation}deg` }}
              className={cx('relative max-w-none shrink-0 object-contain', rotation % 180 ? 'h-[100cqw] w-[100cqh]' : 'size-full')}
            />
          )}
          {!isPhoto && textOverlay && (
            <p className="glass absolute top-1/3 max-w-[85%] rounded-sheet px-5 py-2.5 text-center text-xl font-extrabold text-white">
              {textOverlay}
            </p>
          )}
          {!isPhoto && stickerEmoji && <span className="absolute top-[14%] right-[14%] animate-bounce text-5xl">{stickerEmoji}</span>}
          {panel === 'text' && (
            <div className="glass absolute inset-x-0 top-0 flex gap-2 p-3">
              <Field
                autoFocus
                label="Text overlay"
                labelHidden
                variant="pill"
                placeholder="Type text overlay..."
                value={textOverlay}
                onChange={setTextOverlay}
                onKeyDown={({ key }) => key === 'Enter' && closePanel()}
                className="min-w-0 flex-1"
              />
              <Button variant="white" onClick={closePanel}>
                Done
              </Button>
            </div>
          )}
        </div>
        {panel === 'emoji' && <ExpressionPicker onSelectEmoji={addEmoji} onClose={closePanel} />}
        <form onSubmit={send} className="flex flex-col gap-2.5 p-3">
          {!isPhoto && <DemoNote className="px-1">Edits are a preview only. The original video is sent.</DemoNote>}
          <div className="flex items-center gap-2">
            <Field
              label="Caption"
              labelHidden
              variant="pill"
              autoComplete="off"
              placeholder="Add a caption..."
              value={caption}
              onChange={setCaption}
              className="min-w-0 flex-1"
            />
            {allowDisappearing && (
              <ViewOnceToggle isOn={isDisappearing} onChange={setIsDisappearing} onNotice="Set to View Once photo/video 👁️" />
            )}
            <IconButton type="submit" label="Send Media" icon={ArrowUp} variant="accent" disabled={!photo.isReady} />
          </div>
          <span className="max-w-full self-start truncate rounded-full bg-card px-3 py-1.5 text-xs font-bold text-white">
            {recipientName}
          </span>
        </form>
      </div>
    </FullScreen>
  );
}

function Tool({ isActive, ...button }: { label: string; icon: Icon; isActive?: boolean; onClick(): void }) {
  return <IconButton {...button} iconSize={20} pressed={isActive} className={cx(isActive && 'text-amber!')} />;
}

function LoopingVideo(props: { src?: string; style: object; className: string }) {
  const video = useRef<HTMLVideoElement>(null);
  const [isPlaying, setIsPlaying] = useState(false);
  const toggle = () => (isPlaying ? video.current?.pause() : video.current?.play().catch(() => undefined));
  return (
    <>
      <video
        {...props}
        ref={video}
        autoPlay
        loop
        playsInline
        onPlay={() => setIsPlaying(true)}
        onPause={() => setIsPlaying(false)}
        onClick={toggle}
      />
      <IconButton
        label={isPlaying ? 'Pause Video' : 'Play Video'}
        icon={isPlaying ? Pause : Play}
        variant="glass"
        onClick={toggle}
        className="absolute size-14! [&_svg]:fill-current"
      />
    </>
  );
}
