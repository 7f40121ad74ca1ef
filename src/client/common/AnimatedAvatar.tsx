/*
 * Shows a user's picture, as a looping video where there is one and as an image otherwise, with
 * the logo as the last resort. The video's source is managed in an effect and released on unmount.
 * Playback is attempted again on several events, since a single attempt may come too early or be
 * refused.
 */
import { type MouseEvent, useEffect, useEffectEvent, useRef } from 'react';
import { knownPicture, prepareInline, releaseSource } from '#/services/lib/index.ts';
import { LOGO_URL } from '#/shared/logo.ts';

export interface AnimatedAvatarProps {
  /** Without a video, the image is shown. */
  videoUrl?: string | null;
  imageUrl?: string | null;
  name: string;
  className?: string;
  onClick?(event: MouseEvent): void;
  /** False pauses the video on its current frame. */
  isActive?: boolean;
}

/** A user's avatar: a looping muted video if they have one, otherwise an image. */
export default function AnimatedAvatar(props: AnimatedAvatarProps) {
  const { name, className, onClick } = props;
  const videoUrl = knownPicture(props.videoUrl);
  const imageUrl = knownPicture(props.imageUrl);
  // The key gives each video URL its own element, so no playback state carries over from the
  // previous one.
  if (videoUrl) return <AvatarVideo key={videoUrl} {...props} videoUrl={videoUrl} imageUrl={imageUrl} />;
  // biome-ignore lint/a11y/useKeyWithClickEvents: callers also provide a button for the same action
  return <img src={imageUrl ?? LOGO_URL} alt={name} onClick={onClick} className={className} />;
}

const READY_EVENTS = ['loadedmetadata', 'loadeddata', 'canplay', 'canplaythrough'];

/** Loops a muted video. */
export function AvatarVideo({ videoUrl, imageUrl, name, className, onClick, isActive = true }: AnimatedAvatarProps & { videoUrl: string }) {
  const video = useRef<HTMLVideoElement>(null);
  // An effect event sees the latest isActive without making the effects below run again. A refused
  // play() is ignored, because a later ready or visibility event tries again.
  const play = useEffectEvent(() => {
    if (!video.current || !isActive || document.hidden) return;
    prepareInline(video.current, true);
    video.current.play().catch(() => undefined);
  });

  // The source is set here and not in the markup because the cleanup releases it, so each run has
  // to set it anew.
  useEffect(() => {
    const element = video.current;
    if (!element) return;
    const tryAgain = () => play();
    for (const name of READY_EVENTS) element.addEventListener(name, tryAgain);
    document.addEventListener('visibilitychange', tryAgain);
    prepareInline(element, true);
    element.src = videoUrl;
    return () => {
      for (const name of READY_EVENTS) element.removeEventListener(name, tryAgain);
      document.removeEventListener('visibilitychange', tryAgain);
      releaseSource(element);
    };
  }, [videoUrl]);
  useEffect(() => {
    if (isActive) play();
    else video.current?.pause();
  }, [isActive]);

  return (
    <video
      ref={video}
      poster={imageUrl || undefined}
      aria-label={name}
      loop
      playsInline
      preload="metadata"
      onClick={onClick}
      className={className}
    />
  );
}
