import { type MouseEvent, useEffect, useEffectEvent, useRef } from 'react';
import { prepareInline, releaseSource } from '#/services/lib/index.ts';

export interface AnimatedAvatarProps {
  /** Without it the picture is shown. */
  videoUrl?: string | null;
  imageUrl?: string | null;
  name: string;
  className?: string;
  onClick?(event: MouseEvent): void;
  /** Whether the clip may play. It rests on the frame that it has reached. */
  isActive?: boolean;
}

/** Somebody's picture, or the short silent clip that they have in its place. */
export default function AnimatedAvatar(props: AnimatedAvatarProps) {
  const { videoUrl, imageUrl, name, className, onClick } = props;
  if (videoUrl) return <AvatarClip key={videoUrl} {...props} videoUrl={videoUrl} />;
  // biome-ignore lint/a11y/useKeyWithClickEvents: the callers give the same way by a button
  return <img src={imageUrl || undefined} alt={name} onClick={onClick} className={className} />;
}

const READY = ['loadedmetadata', 'loadeddata', 'canplay', 'canplaythrough'];

function AvatarClip({ videoUrl, imageUrl, name, className, onClick, isActive = true }: AnimatedAvatarProps & { videoUrl: string }) {
  const clip = useRef<HTMLVideoElement>(null);
  const play = useEffectEvent(() => {
    if (!clip.current || !isActive || document.hidden) return;
    prepareInline(clip.current, true);
    clip.current.play().catch(() => undefined);
  });

  useEffect(() => {
    const element = clip.current;
    if (!element) return;
    const tryAgain = () => play();
    for (const name of READY) element.addEventListener(name, tryAgain);
    document.addEventListener('visibilitychange', tryAgain);
    prepareInline(element, true);
    element.src = videoUrl;
    return () => {
      for (const name of READY) element.removeEventListener(name, tryAgain);
      document.removeEventListener('visibilitychange', tryAgain);
      releaseSource(element);
    };
  }, [videoUrl]);
  useEffect(() => {
    if (isActive) play();
    else clip.current?.pause();
  }, [isActive]);

  return (
    <video
      ref={clip}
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
