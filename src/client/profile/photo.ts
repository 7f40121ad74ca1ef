import { pickFiles } from '#/client/kit/index.ts';
import { identityKey, onAccountChange } from '#/services/accountScope.ts';
import { deleteProfileMedia, fitAvatar, readAsDataUrl, toJpeg } from '#/services/device/profileMedia.ts';
import { createStore, notify, notifyFailure, storedText } from '#/services/lib/index.ts';
import { saveProfile } from './saveProfile.ts';

export const UNREADABLE_PICTURE = 'This file is not a picture that can be opened. Please choose another one.';

export const hasChangedAvatar = storedText('kelumi_has_changed_avatar');

/** The photo that is being saved. It is shown until the server has responded, so a refusal brings the old one back. */
export const photoChange = createStore({ pending: '' });
onAccountChange(photoChange.reset);

/** Asks for a picture and makes it the avatar, instead of any video avatar. */
export async function changeProfilePhoto(): Promise<void> {
  const account = identityKey();
  const [file] = await pickFiles({ accept: 'image/*' });
  if (!file) return;
  const picture = await toJpeg(file, fitAvatar, 0.85);
  if (!picture) return notify(UNREADABLE_PICTURE, 'error');
  const avatar = await readAsDataUrl(picture);
  if (account !== identityKey()) return;
  photoChange.set({ pending: avatar });
  const result = await saveProfile({ avatar, videoAvatarUrl: null });
  if (result.success) {
    hasChangedAvatar.write('true');
    deleteProfileMedia('video_avatar');
    notify('Profile picture updated successfully', 'success', { subject: 'profile' });
  } else notifyFailure(result, result.error, { subject: 'profile' });
  if (photoChange.get().pending === avatar) photoChange.reset();
}
