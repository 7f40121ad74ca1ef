import { AUDIO_NAME, IMAGE_NAME, VIDEO_NAME } from '#/services/lib/index.ts';

interface PickOptions {
  /** As in the `accept` attribute: "image/*,video/*". */
  accept?: string;
  multiple?: boolean;
  /** Opens the camera instead of the gallery on a phone. */
  capture?: 'user' | 'environment';
}

/** Browsers garbage-collect a detached input, also while its chooser is open, and then the choice is lost. */
const openChoosers = new Set<HTMLInputElement>();

/** Opens the system's file chooser. Resolves to an empty list if it is dismissed. Must be called from a user gesture. */
export function pickFiles({ accept = '', multiple = false, capture }: PickOptions = {}): Promise<File[]> {
  return new Promise((resolve) => {
    const chooser = document.createElement('input');
    chooser.type = 'file';
    chooser.accept = accept;
    chooser.multiple = multiple;
    if (capture) chooser.setAttribute('capture', capture);
    const finish = () => {
      openChoosers.delete(chooser);
      resolve([...(chooser.files ?? [])]);
    };
    chooser.addEventListener('change', finish);
    chooser.addEventListener('cancel', finish);
    openChoosers.add(chooser);
    chooser.click();
  });
}

export type MediaKind = 'image' | 'video' | 'audio' | 'other';

/** Uses the MIME type, then the extension: some phones provide files without a type. */
export function fileKind(file: File): MediaKind {
  const fromType = /^(image|video|audio)\//.exec(file.type)?.[1] as MediaKind | undefined;
  if (fromType) return fromType;
  if (VIDEO_NAME.test(file.name)) return 'video';
  return IMAGE_NAME.test(file.name) ? 'image' : AUDIO_NAME.test(file.name) ? 'audio' : 'other';
}
