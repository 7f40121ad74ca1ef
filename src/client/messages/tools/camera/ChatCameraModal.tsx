/*
 * Takes a photo, a video or a video note and sends it to the chat. `useChatCamera` holds the
 * capture, the mode and the recording state, and the modal shows one of three stages from it: the
 * viewfinder, a fallback when the camera fails, or the result. Sending closes the modal first and
 * then passes the file on, either as view-once media or as an ordinary message. Discarding the
 * capture leads back from the result to the viewfinder.
 */
import { ArrowUp, Camera, Eye, ImagePlus, RotateCcw, Sparkles, SwitchCamera, X } from 'lucide-react';
import { type ReactNode, type Ref, useRef, useState } from 'react';
import {
  Button,
  CapturePreview,
  type Choice,
  cx,
  EmptyState,
  FullScreen,
  IconButton,
  Segments,
  useBackGesture,
  useObjectUrl,
} from '#/client/kit/index.ts';
import { formatClockTime, notify } from '#/services/lib/index.ts';
import { chatKeyOf, keepUnsent } from '../composer/unsentRecordings.ts';
import { PhotoGlow } from '../PhotoGlow.tsx';
import { VIDEO_NOTE_SECONDS } from '../settings.ts';
import type { ChatToolsProps } from '../types.ts';
import { useSettled } from '../useSettled.ts';
import { ProgressRing } from './ProgressRing.tsx';
import { RoundVideo } from './RoundVideo.tsx';
import { type CameraMode, type Captured, type ChatCamera, useChatCamera } from './useChatCamera.ts';

const MODES: Choice<CameraMode>[] = [
  { value: 'video', label: 'Video' },
  { value: 'photo', label: 'Photo' },
  { value: 'video_note', label: 'Video Note' },
];
/**
 * Keyed by the type of the capture, not by the camera mode: the mode `photo` yields the type
 * `image`.
 */
const SEND_LABELS = { image: 'Send Photo 📸', video: 'Send Video 🎬', video_note: 'Send Video Note 🎥' };
const CORNERS = [
  'top-5 left-5 rounded-tl-card border-t-2 border-l-2',
  'top-5 right-5 rounded-tr-card border-t-2 border-r-2',
  'bottom-5 left-5 rounded-bl-card border-b-2 border-l-2',
  'right-5 bottom-5 rounded-br-card border-r-2 border-b-2',
];
const STAGE = 'relative flex min-h-0 flex-1 flex-col items-center justify-center gap-5 overflow-hidden rounded-sheet bg-panel';

interface ChatCameraModalProps
  extends Pick<ChatToolsProps, 'chat' | 'isPersistent' | 'onClose' | 'onSendMedia' | 'onSendDisappearingMedia'> {
  isOpen: boolean;
}

export default function ChatCameraModal(props: ChatCameraModalProps) {
  const { isOpen, chat, isPersistent, onClose, onSendMedia, onSendDisappearingMedia } = props;
  const camera = useChatCamera(isOpen, !isPersistent);
  const { captured, mode, seconds } = camera;
  // Closing, sending and retaking leave this as it is, so the choice also applies to the next
  // capture while the modal stays mounted.
  const [viewOnce, setViewOnce] = useState(false);
  const video = useRef<HTMLVideoElement>(null);
  const flash = useRef<HTMLDivElement>(null);

  // Retake and Send take the place of the shutter controls, and stay disabled until this is true.
  const isResultReady = useSettled(captured);
  // While a result is showing, going back discards it and returns to the viewfinder instead of
  // leaving the camera.
  useBackGesture(isOpen && captured !== undefined, camera.discard);

  // The modal can stay mounted while closed, so the capture has to be discarded here, or it would
  // still be showing at the next opening.
  const close = () => {
    camera.discard();
    onClose();
  };
  const takePhoto = () => {
    // The white layer has an opacity of 0 in its classes, so it turns invisible again by itself
    // when the 200 ms animation ends.
    flash.current?.animate({ opacity: [1, 0] }, 200);
    // The ref is null when the viewfinder is not rendered, as when the demo snap is taken from the
    // fallback screen.
    camera.takePhoto(video.current);
  };
  // The capture comes in as an argument, so its file remains available after `close` has discarded
  // it from the camera's state. The user is back in the chat while the upload runs.
  const send = async ({ type, file }: Captured) => {
    close();
    if (viewOnce && onSendDisappearingMedia) {
      // View-once media has just two types, so a video note goes out as `video`. This path returns
      // early and does not reach `keepUnsent`.
      onSendDisappearingMedia({ type: type === 'image' ? 'image' : 'video', file });
      return notify('Sent View-Once media 👁️', 'gold');
    }
    const chatKey = chatKeyOf(chat);
    const item = { type, file, name: type === 'video_note' ? 'Video Note' : `Camera_${type}_${Date.now()}` };
    // Only an explicit `false` counts as a failed send. The recording is then kept under the
    // chat's key; a handler that resolves to undefined keeps nothing.
    if ((await onSendMedia(item)) === false) keepUnsent(chatKey, item);
  };
  const toggleViewOnce = () => {
    setViewOnce(!viewOnce);
    // `viewOnce` still holds the old value during this call, so the notices are chosen the other
    // way round.
    notify(viewOnce ? 'Standard Media Mode' : 'View Once Active 👁️🛡️ (Expires after closing)', 'gold', { subject: 'view once' });
  };

  // The timer counts up for videos and down for video notes: 3 seconds into a note it shows the
  // limit minus 3, and `Math.max` stops it at 0. While saving, it shows a text instead. The filter
  // and flip buttons in the header disappear once there is a capture. The flash layer comes last
  // to cover everything, and ignores pointer events so that the buttons below it keep working.
  return (
    <FullScreen open={isOpen} onClose={close} bare title="Camera">
      <div className="relative flex h-full flex-col px-2 pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)]">
        <header className="flex items-center gap-1 py-2">
          <IconButton label="Close camera" icon={X} onClick={close} className="mr-auto" />
          {camera.isRecording && (
            <span
              role="timer"
              className="mr-1 flex h-8 items-center gap-2 rounded-full bg-red/20 px-3 text-sm font-bold text-white tabular-nums"
            >
              {!camera.isSaving && <span className="size-2 animate-pulse rounded-full bg-red" />}
              {camera.isSaving ? 'Saving…' : formatClockTime(mode === 'video_note' ? Math.max(0, VIDEO_NOTE_SECONDS - seconds) : seconds)}
            </span>
          )}
          {!captured && (
            <>
              <IconButton
                label="Toggle Photo/Video Filters"
                icon={Sparkles}
                variant={camera.filter.id === 'none' ? 'plain' : 'accent'}
                onClick={camera.nextFilter}
              />
              <IconButton label="Flip Camera (Selfie / Rear)" icon={SwitchCamera} onClick={camera.flip} />
            </>
          )}
        </header>
        <div className={STAGE}>
          {captured && <Result captured={captured} />}
          {isPersistent && captured?.type === 'video_note' && (
            <p className="px-6 text-center text-sm text-muted">It is sent as a regular video, which also shows what the circle hides.</p>
          )}
          {!captured && !camera.capture.failure && <Viewfinder camera={camera} ref={video} />}
          {!captured && camera.capture.failure && (
            <NoCamera onPick={camera.pickFromDevice} onDemoSnap={isPersistent ? undefined : takePhoto} />
          )}
        </div>
        <div className="flex h-40 shrink-0 flex-col items-center justify-center gap-3 px-3">
          {captured ? (
            <>
              {onSendDisappearingMedia && (
                <Button size="small" variant={viewOnce ? 'white' : 'soft'} icon={Eye} aria-pressed={viewOnce} onClick={toggleViewOnce}>
                  {viewOnce ? 'View Once Active 👁️' : 'Send as View Once'}
                </Button>
              )}
              <div className="flex w-full gap-3">
                <Button icon={RotateCcw} disabled={!isResultReady} onClick={camera.discard} className="h-13">
                  Retake
                </Button>
                <Button variant="accent" icon={ArrowUp} disabled={!isResultReady} onClick={() => send(captured)} className="h-13 flex-1">
                  {viewOnce ? 'Send View-Once 👁️' : SEND_LABELS[captured.type]}
                </Button>
              </div>
            </>
          ) : (
            <>
              <Segments label="Camera mode" options={MODES} value={mode} onChange={camera.selectMode} className="w-full max-w-84" />
              <div className="flex w-full items-center justify-evenly">
                <IconButton
                  label="Upload photo"
                  icon={ImagePlus}
                  variant="soft"
                  disabled={camera.isRecording}
                  onClick={camera.pickFromDevice}
                />
                <Shutter camera={camera} onPress={mode === 'photo' ? takePhoto : camera.toggleRecording} />
                <IconButton label="Switch Camera (Selfie / Rear)" icon={SwitchCamera} variant="soft" onClick={camera.flip} />
              </div>
            </>
          )}
        </div>
        <div ref={flash} className="pointer-events-none absolute inset-0 bg-white opacity-0" />
      </div>
    </FullScreen>
  );
}

/**
 * Shared by the live view and the preview, so that a note has the same circular crop before and
 * after recording.
 */
function NoteFrame({ badge, ring, children }: { badge: string; ring: string; children: ReactNode }) {
  return (
    <>
      <div className={cx('aspect-square h-72 max-h-[70%] overflow-hidden rounded-full bg-black ring-4', ring)}>{children}</div>
      <span className="rounded-full bg-raised px-3 py-1.5 text-xs font-bold text-white">{badge}</span>
    </>
  );
}

function Viewfinder({ camera, ref }: { camera: ChatCamera; ref: Ref<HTMLVideoElement> }) {
  // The CSS filter changes only how the element is displayed, not its video frames. A photo read
  // from the same element therefore needs the filter applied separately.
  const picture = <CapturePreview ref={ref} capture={camera.capture} style={{ filter: camera.filter.css }} className="size-full" />;
  if (camera.mode === 'video_note') {
    return (
      <NoteFrame badge="Video Note (Max 10s)" ring={camera.isRecording ? 'ring-red' : 'ring-orange'}>
        {picture}
      </NoteFrame>
    );
  }
  return (
    <>
      {picture}
      {CORNERS.map((corner) => (
        <span key={corner} className={cx('absolute size-8 border-white/70', corner)} />
      ))}
    </>
  );
}

/**
 * Without `onDemoSnap`, as in a persistent chat, both the demo button and the text that mentions
 * it are left out.
 */
function NoCamera({ onPick, onDemoSnap }: { onPick(): void; onDemoSnap?(): void }) {
  return (
    <EmptyState
      icon={Camera}
      title="Live Camera Viewfinder"
      action={
        <div className="flex flex-col gap-2">
          <Button variant="accent" icon={ImagePlus} onClick={onPick}>
            Take / Choose from Gallery
          </Button>
          {onDemoSnap && (
            <Button variant="quiet" onClick={onDemoSnap}>
              Generate Demo Snap
            </Button>
          )}
        </div>
      }
    >
      {onDemoSnap
        ? 'Live camera preview unavailable in this container. Snap test media or select from gallery below!'
        : 'Live camera preview unavailable. Allow camera access, or select from gallery below!'}
    </EmptyState>
  );
}

function Result({ captured: { type, file } }: { captured: Captured }) {
  // Hooks must run in the same order on every render, so the URL is made before the branches on
  // the type.
  const url = useObjectUrl(file);
  if (type === 'video') return <video src={url} controls autoPlay playsInline className="size-full object-contain" />;
  if (type === 'video_note') {
    return (
      <NoteFrame badge="Video Note Preview" ring="ring-raised">
        <RoundVideo src={url} autoPlay loop className="size-full -outline-offset-4!" />
      </NoteFrame>
    );
  }
  // `object-contain` can leave empty bars around the photo, which the glow fills. `relative` puts
  // the photo above the absolutely positioned glow.
  return (
    <>
      <PhotoGlow url={url} />
      <img src={url} alt="Your capture" className="relative size-full object-contain" />
    </>
  );
}

const DISCS = { photo: 'bg-white', video: 'bg-red', video_note: 'bg-orange' };

/**
 * The ring fills only for video notes: halfway to the limit, `share` is 0.5. In the other modes it
 * is 0, which hides the arc and leaves the plain rim. During a recording, the disc shrinks to half
 * its size and becomes a red rounded square.
 */
function Shutter({ camera: { mode, isRecording, seconds, canShoot }, onPress }: { camera: ChatCamera; onPress(): void }) {
  return (
    <button
      type="button"
      aria-label={mode === 'photo' ? 'Take photo' : isRecording ? 'Stop recording' : 'Start recording'}
      disabled={!canShoot}
      onClick={onPress}
      className="relative grid size-19 place-items-center rounded-full transition active:scale-92 disabled:opacity-40"
    >
      <ProgressRing
        share={mode === 'video_note' ? seconds / VIDEO_NOTE_SECONDS : 0}
        className={cx('stroke-4', mode === 'video_note' ? 'stroke-white/30' : isRecording ? 'stroke-red' : 'stroke-white')}
      />
      <span
        className={cx(
          'size-15 transition-transform duration-200',
          isRecording ? 'scale-50 rounded-card bg-red' : ['rounded-full', DISCS[mode]].join(' '),
        )}
      />
    </button>
  );
}
