// Each operation saves to the server at once and resolves to its success message. It throws an error with a message for the user.
import { fileKind, type Recording } from '#/client/kit/index.ts';
import { whileCurrent } from '#/services/accountScope.ts';
import { authService, type ProfileChanges } from '#/services/auth/index.ts';
import { deleteProfileMedia, fitBanner, readAsDataUrl, toJpeg } from '#/services/device/profileMedia.ts';
import { DEVICE_KEYS } from '../page/useDeviceMedia.ts';
import { UNREADABLE_PICTURE } from '../photo.ts';
import { saveProfile } from '../saveProfile.ts';
import { fitIntro, MAX_INTRO_SECONDS } from './audioIntro.ts';

/**
 * Bytes in a mebibyte. The limits below use `>`, so a file of exactly 5 * MB = 5,242,880 bytes
 * still passes.
 */
const MB = 1024 * 1024;

/**
 * Every operation here ends in this call. The success text is returned only after the server has
 * accepted the change, so a caller can show it as it is.
 */
async function saveCustomization(changes: ProfileChanges, success: string): Promise<string> {
  const result = await saveProfile(changes);
  // Error reads only `cause` from its second argument, so a cause in the result stays attached to
  // the message.
  if (!result.success) throw new Error(result.error, result);
  // This runs after the save, so a refused change leaves the device's media alone. `in` tests for
  // the field and not its value, so a removal that sends null clears the device key too.
  for (const [field, key] of Object.entries(DEVICE_KEYS)) if (field in changes) deleteProfileMedia(key);
  return success;
}

/** Throws if the account changes meanwhile, so that the file is never saved to another account's profile. */
const upload: typeof authService.uploadProfileMedia = (...file) => whileCurrent(authService.uploadProfileMedia(...file));

/**
 * Sound is stored in the profile record itself as a data URL, without the separate upload that
 * videos and banners get. Address and duration go in one save so that they cannot disagree.
 */
async function saveIntro({ file, seconds }: Recording, success: string): Promise<string> {
  return saveCustomization({ audioIntroUrl: await whileCurrent(readAsDataUrl(file)), audioIntroDuration: seconds }, success);
}

export async function saveRecordedIntro(recording: Recording): Promise<string> {
  if (recording.file.size === 0) throw new Error('The recording was too short. Please record it again.');
  return saveIntro(recording, 'Audio introduction recorded and saved');
}

export async function uploadAudioIntro(file: File): Promise<string> {
  if (file.size > 5 * MB) throw new Error('Audio file must be under 5MB');
  // The catch sits inside `whileCurrent`, so only a failure of `fitIntro` turns into null and the
  // message below. An account change still throws its own error.
  const intro = await whileCurrent(fitIntro(file).catch(() => null));
  if (!intro) throw new Error('This file is not a sound that can be played. Please choose another one.');
  return saveIntro(intro, `Audio introduction uploaded and saved${intro.isCut ? ` (its first ${MAX_INTRO_SECONDS} seconds)` : ''}`);
}

export const removeAudioIntro = (): Promise<string> =>
  saveCustomization({ audioIntroUrl: null, audioIntroDuration: 0 }, 'Audio introduction removed');

export async function uploadVideoAvatar(file: File): Promise<string> {
  if (file.size > 25 * MB) throw new Error('Video avatar must be under 25MB');
  if (fileKind(file) !== 'video') throw new Error('Please choose a video.');
  // The upload comes first because the save needs its address. If it throws, the profile keeps its
  // old avatar.
  const videoAvatarUrl = await upload(file, 'profile-video-avatar.mp4', 'video-avatar');
  return saveCustomization({ videoAvatarUrl }, 'Video profile avatar saved to your profile');
}

export const removeVideoAvatar = (): Promise<string> =>
  saveCustomization({ videoAvatarUrl: null }, 'Video avatar removed, restored photo avatar');

/** A video replaces the banner, and a picture replaces the video. */
export async function uploadHeaderMedia(file: File): Promise<string> {
  if (file.size > 25 * MB) throw new Error('Media file must be under 25MB');
  if (fileKind(file) === 'video') {
    const headerVideoUrl = await upload(file, 'profile-header-video.mp4', 'header-video');
    // Both fields travel in one save, so the profile never holds the new video together with the
    // old banner.
    return saveCustomization({ headerVideoUrl, bannerUrl: null }, 'Header background video saved to your profile');
  }
  // Only pictures are re-encoded; a video is uploaded as chosen. A falsy result means that the
  // picture could not be read, and nothing has been uploaded by then.
  const picture = await whileCurrent(toJpeg(file, fitBanner, 0.82));
  if (!picture) throw new Error(UNREADABLE_PICTURE);
  const bannerUrl = await upload(picture, 'profile-banner.webp', 'header-banner');
  return saveCustomization({ bannerUrl, headerVideoUrl: null }, 'Header cover banner saved to your profile');
}

export const removeHeaderMedia = (): Promise<string> =>
  saveCustomization({ bannerUrl: null, headerVideoUrl: null }, 'Header background media removed');

export const selectProfileThemePreset = (themePreset: string, label: string): Promise<string> =>
  saveCustomization({ themePreset }, `Theme preset set to ${label}`);

export const selectProfileButtonStyle = (buttonStyle: string, label: string): Promise<string> =>
  saveCustomization({ buttonStyle }, `Button finish set to ${label}`);
