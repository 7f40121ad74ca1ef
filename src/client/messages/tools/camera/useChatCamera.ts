import { useState } from 'react';
import { type Facing, fileKind, hasPicture, pickFiles, useCapture, useRecorder } from '#/client/kit/index.ts';
import { notify, readFile } from '#/services/lib/index.ts';
import { triggerHaptic } from '../../chatMessage.ts';
import { DEMO_MEDIA, VIDEO_NOTE_SECONDS } from '../settings.ts';
import type { MediaItem } from '../types.ts';
import { CAMERA_FILTERS, type CameraFilter, filterPixels } from './cameraFilters.ts';

export type CameraMode = 'photo' | 'video' | 'video_note';
export type Captured = Pick<MediaItem, 'type' | 'file'>;

/** The server accepts MP4 and WebM; some browsers would otherwise record Matroska. H.264 comes first because every phone plays it. */
const VIDEO_TYPES = ['video/mp4;codecs=avc1,mp4a.40.2', 'video/webm;codecs=vp8,opus', 'video/webm', 'video/mp4'];
const VIDEO_SIZE = { height: { ideal: 720 } };

/** The current frame as the viewfinder shows it. */
function snapshot(video: HTMLVideoElement, mirrored: boolean, filter: CameraFilter): Promise<Blob | null> {
  const canvas = document.createElement('canvas');
  canvas.width = video.videoWidth;
  canvas.height = video.videoHeight;
  const context = canvas.getContext('2d');
  if (!context) return Promise.resolve(null);
  if (mirrored) context.setTransform(-1, 0, 0, 1, canvas.width, 0);
  // Before the assignment, which would create the property.
  const canFilter = Reflect.has(context, 'filter');
  if (canFilter) context.filter = filter.css;
  context.drawImage(video, 0, 0, canvas.width, canvas.height);
  if (!canFilter && filter.id !== 'none') {
    const frame = context.getImageData(0, 0, canvas.width, canvas.height);
    filterPixels(frame.data, filter);
    context.putImageData(frame, 0, 0);
  }
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.9));
}

export type ChatCamera = ReturnType<typeof useChatCamera>;

/** With `allowDemoMedia`, a sample picture or clip is used when there is no camera. */
export function useChatCamera(isOpen: boolean, allowDemoMedia: boolean) {
  const [facing, setFacing] = useState<Facing>('user');
  const [mode, setMode] = useState<CameraMode>('photo');
  const [filter, setFilter] = useState<CameraFilter>(CAMERA_FILTERS[0]);
  const [captured, setCaptured] = useState<Captured>();
  // Changing the mode ends a recording, which keeps the kind that it started with.
  const [recordedType, setRecordedType] = useState<'video' | 'video_note'>('video');

  const captureFailed = () => notify('The camera could not capture this. Please try again.', 'error');
  const captureDemo = (type: Captured['type']) => {
    if (!allowDemoMedia) return captureFailed();
    const url = type === 'image' ? DEMO_MEDIA.photos[Math.floor(Math.random() * DEMO_MEDIA.photos.length)] : DEMO_MEDIA[type];
    readFile(String(url)).then((file) => setCaptured({ type, file }), captureFailed);
  };
  const videoType = mode === 'video_note' ? 'video_note' : 'video';

  const capture = useCapture({
    enabled: isOpen,
    video: VIDEO_SIZE,
    audio: mode !== 'photo',
    facing,
    onFailure: (_reason, error) => console.warn('Camera stream access failed:', error),
  });
  const recorder = useRecorder({
    capture,
    mimeTypes: VIDEO_TYPES,
    maxSeconds: mode === 'video_note' ? VIDEO_NOTE_SECONDS : undefined,
    onFailure: () => captureDemo(videoType),
    onDone({ file, seconds }) {
      triggerHaptic('send_voice');
      if (file.size === 0) return captureFailed();
      setCaptured({ type: recordedType, file });
      if (recordedType === 'video_note' && seconds >= VIDEO_NOTE_SECONDS) notify('10s Video Note captured! 🎥');
    },
  });
  const isRecording = recorder.state === 'recording';

  return {
    capture,
    mode,
    filter,
    captured,
    isRecording,
    isSaving: recorder.isStopping,
    seconds: isRecording ? recorder.seconds : 0,
    canShoot: !recorder.isStopping && (Boolean(capture.stream) || (allowDemoMedia && Boolean(capture.failure))),
    async takePhoto(video: HTMLVideoElement | null) {
      triggerHaptic('send_msg');
      const file = video && (await hasPicture(video)) && (await snapshot(video, facing === 'user', filter));
      const wasClosed = video && !video.isConnected;
      if (wasClosed) return;
      if (file) setCaptured({ type: 'image', file });
      else captureDemo('image');
    },
    toggleRecording() {
      if (isRecording) return void recorder.stop();
      triggerHaptic();
      setRecordedType(videoType);
      recorder.start();
    },
    selectMode(next: CameraMode) {
      triggerHaptic();
      recorder.stop();
      setMode(next);
    },
    flip() {
      recorder.stop();
      setFacing(facing === 'user' ? 'environment' : 'user');
    },
    nextFilter() {
      const next = CAMERA_FILTERS[CAMERA_FILTERS.indexOf(filter) + 1] ?? CAMERA_FILTERS[0];
      setFilter(next);
      notify(`Filter: ${next.id.toUpperCase()}`, 'success', { subject: 'camera-filter' });
    },
    async pickFromDevice() {
      const [file] = await pickFiles({ accept: 'image/*,video/*', capture: 'environment' });
      if (file) setCaptured({ type: fileKind(file) === 'video' ? 'video' : 'image', file });
    },
    discard() {
      recorder.cancel();
      setCaptured(undefined);
    },
  };
}
