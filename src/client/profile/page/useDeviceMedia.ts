import { useEffect, useState } from 'react';
import { readProfileMedia } from '#/services/device/profileMedia.ts';
import type { Profile } from '../profile.ts';

/** The key in the device's media store for each field. */
export const DEVICE_KEYS = {
  videoAvatarUrl: 'video_avatar',
  bannerUrl: 'header_banner',
  headerVideoUrl: 'header_video',
  audioIntroUrl: 'audio_intro',
} as const;

type MediaField = keyof typeof DEVICE_KEYS;

const onDevice = (profile: Profile) => (Object.keys(DEVICE_KEYS) as MediaField[]).filter((field) => profile[field].startsWith('idb:'));

/** Clears the media whose "idb:" URL refers to a file on the owner's device. */
export const withoutDeviceMedia = (profile: Profile): Profile => ({
  ...profile,
  ...Object.fromEntries(onDevice(profile).map((field) => [field, ''])),
});

/** Resolves the owner's "idb:" URLs. The store is read for those only, so a file left in it cannot bring back removed media. */
export function useDeviceMedia(profile: Profile): Profile {
  const fields = onDevice(profile).join();
  const [found, setFound] = useState<{ fields: string; urls: Partial<Profile> }>();
  useEffect(() => {
    if (!fields) return;
    const read = async (field: string) => [field, (await readProfileMedia(DEVICE_KEYS[field as MediaField])) ?? ''] as const;
    const entries = Promise.all(fields.split(',').map(read));
    entries.then((list) => setFound({ fields, urls: Object.fromEntries(list) }));
    return () => {
      entries.then((list) => list.map(([, url]) => URL.revokeObjectURL(url)));
    };
  }, [fields]);
  return { ...withoutDeviceMedia(profile), ...(found?.fields === fields && found.urls) };
}
