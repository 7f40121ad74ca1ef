/*
 * Shows a camera stream in a video element. An effect attaches the stream whenever it changes and
 * detaches the old one first, working on the same element that the caller receives through `ref`.
 */
import { type ComponentProps, useEffect, useImperativeHandle, useRef } from 'react';
import { prepareInline, startPlayback } from '#/services/lib/playback.ts';
import { cx } from '../helpers/cx.ts';
import type { Capture } from './useCapture.ts';

interface CapturePreviewProps extends Omit<ComponentProps<'video'>, 'src' | 'muted' | 'children'> {
  capture: Capture;
}

/** The live, muted picture of a `useCapture` camera, mirrored for the front camera. Pass `ref` to take snapshots from it. */
export function CapturePreview({ capture: { stream, facing }, ref, className, ...rest }: CapturePreviewProps) {
  const video = useRef<HTMLVideoElement>(null);
  // The effect needs the element too, so the caller's ref is filled from the inner one. The cast
  // holds because the video is rendered unconditionally.
  useImperativeHandle(ref, () => video.current as HTMLVideoElement, []);
  useEffect(() => {
    const element = video.current;
    if (!element || !stream) return;
    prepareInline(element, true);
    element.srcObject = stream;
    startPlayback(element);
    // Only detaches the stream. Its tracks keep running, as this component does not own them.
    return () => {
      element.srcObject = null;
    };
  }, [stream]);
  return (
    <video
      aria-label="Camera preview"
      {...rest}
      ref={video}
      className={cx('object-cover', facing === 'user' && '-scale-x-100', className)}
    />
  );
}
