/*
 * Two demos of the kit's capture hooks, one for sound and one for camera video with sound. In
 * both, the recorder hook hands a finished `Recording` to a state setter, an object URL is made
 * from its file, and that URL feeds playback. The recording is kept in component state, so it goes
 * when the demo unmounts. One button both starts and stops, switched by whether the recorder is
 * idle.
 */
import { Camera, CameraOff, Circle, Mic, Pause, Play, Square, SwitchCamera } from 'lucide-react';
import { useState } from 'react';
import { formatDuration, notify } from '#/services/lib/index.ts';
import {
  Button,
  CapturePreview,
  DemoNote,
  EmptyState,
  type Facing,
  IconButton,
  type Recording,
  useAudioPlayer,
  useCapture,
  useObjectUrl,
  useRecorder,
} from '../index.ts';
import { Row } from './Section.tsx';

export function VoiceNoteDemo() {
  // Undefined until the first recording ends, which keeps the play button out of the row. A second
  // take replaces it only when `onDone` runs, so the earlier note stays on offer meanwhile.
  const [note, setNote] = useState<Recording>();
  const player = useAudioPlayer(useObjectUrl(note?.file), note?.seconds);
  const recorder = useRecorder({
    maxSeconds: 30,
    onDone: setNote,
    onFailure: () => notify('The microphone is not available.', 'error'),
  });
  // A paused recording still counts as active, so the main button keeps offering stop while pause
  // gives way to resume.
  const isActive = recorder.state !== 'idle';
  return (
    <Row>
      <Button icon={isActive ? Square : Mic} variant={isActive ? 'danger' : 'soft'} onClick={isActive ? recorder.stop : recorder.start}>
        {isActive ? formatDuration(recorder.seconds) : 'Record'}
      </Button>
      {recorder.state === 'recording' && <IconButton label="Pause recording" icon={Pause} variant="soft" onClick={recorder.pause} />}
      {recorder.state === 'paused' && <IconButton label="Resume recording" icon={Mic} variant="soft" onClick={recorder.resume} />}
      {note && (
        <Button icon={player.playing ? Pause : Play} onClick={player.toggle}>
          {formatDuration(player.playing ? player.time : player.duration)}
        </Button>
      )}
    </Row>
  );
}

export function CameraDemo() {
  const [enabled, setEnabled] = useState(false);
  const [facing, setFacing] = useState<Facing>('user');
  const [clip, setClip] = useState<Recording>();
  // The video is rendered outside the `enabled` branch, so a finished clip can still be watched
  // after the camera is closed.
  const clipUrl = useObjectUrl(clip?.file);
  // One capture serves both the preview and the recorder. `ideal` is a preference, so a camera
  // that cannot give 720 lines is not refused for it.
  const capture = useCapture({ enabled, facing, video: { height: { ideal: 720 } }, audio: true });
  // At the limit of 10 seconds, the requested rates come to (2,500,000 + 128,000) × 10 / 8 =
  // 3,285,000 bytes, about 3.3 MB.
  const recorder = useRecorder({
    capture,
    maxSeconds: 10,
    mimeTypes: ['video/mp4', 'video/webm'],
    videoBitsPerSecond: 2_500_000,
    audioBitsPerSecond: 128_000,
    onDone: setClip,
    // The panel reports `capture.failure` separately, and its record button is disabled while
    // there is no stream.
    onFailure: () => notify('Could not start the recording.', 'error'),
  });
  const isRecording = recorder.state !== 'idle';
  const openButton = (
    <Button icon={Camera} onClick={() => setEnabled(true)}>
      Open camera
    </Button>
  );
  return (
    <>
      {enabled ? (
        <div className="relative grid aspect-[4/5] place-items-center overflow-hidden rounded-media bg-card">
          <CapturePreview capture={capture} className="absolute inset-0 size-full" />
          {capture.failure && (
            <EmptyState icon={CameraOff} title="No camera">
              {capture.failure === 'denied' ? 'Allow the camera in your browser.' : 'This browser cannot use a camera here.'}
            </EmptyState>
          )}
          <DemoNote variant="glass" className="absolute top-3 left-3">
            The clip stays on this device.
          </DemoNote>
          <div className="shade-up absolute inset-x-0 bottom-0 flex items-center justify-between px-4 pt-10 pb-4">
            <IconButton label="Close camera" icon={CameraOff} variant="glass" onClick={() => setEnabled(false)} />
            <Button
              variant="white"
              icon={isRecording ? Square : Circle}
              disabled={!capture.stream}
              onClick={isRecording ? recorder.stop : recorder.start}
            >
              {isRecording ? formatDuration(recorder.seconds) : 'Record a clip'}
            </Button>
            <IconButton
              label="Flip camera"
              icon={SwitchCamera}
              variant="glass"
              onClick={() => setFacing(facing === 'user' ? 'environment' : 'user')}
            />
          </div>
        </div>
      ) : (
        <Row>{openButton}</Row>
      )}
      {clipUrl && <video src={clipUrl} aria-label="Recorded clip" controls muted playsInline className="w-full rounded-media" />}
    </>
  );
}
