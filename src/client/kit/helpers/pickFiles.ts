interface PickOptions {
  /** As in the `accept` attribute: "image/*,video/*". */
  accept?: string;
  multiple?: boolean;
  /** Opens the camera instead of the gallery on a phone. */
  capture?: 'user' | 'environment';
}

/** Opens the system's file chooser. Dismissing it gives an empty list. Call it from a press. */
export function pickFiles({ accept = '', multiple = false, capture }: PickOptions = {}): Promise<File[]> {
  return new Promise((resolve) => {
    const chooser = document.createElement('input');
    chooser.type = 'file';
    chooser.accept = accept;
    chooser.multiple = multiple;
    if (capture) chooser.setAttribute('capture', capture);
    chooser.addEventListener('change', () => resolve([...(chooser.files ?? [])]));
    chooser.addEventListener('cancel', () => resolve([]));
    chooser.click();
  });
}

export type MediaKind = 'image' | 'video' | 'audio' | 'other';

const ENDINGS: [MediaKind, RegExp][] = [
  ['image', /\.(jpe?g|png|webp|gif|heic|heif|avif|bmp|tiff?)$/i],
  ['video', /\.(mp4|webm|mov|m4v|3gp|mkv)$/i],
  ['audio', /\.(mp3|m4a|wav|ogg|aac|flac|opus)$/i],
];

/** By type, else by the ending: some phones hand over files without a type. */
export function fileKind(file: File): MediaKind {
  const named = /^(image|video|audio)\//.exec(file.type)?.[1] as MediaKind | undefined;
  return named ?? ENDINGS.find(([, ending]) => ending.test(file.name))?.[0] ?? 'other';
}
