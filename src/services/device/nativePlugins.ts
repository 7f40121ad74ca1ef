import { Capacitor, registerPlugin } from '@capacitor/core';

/** The native picker and video optimizer exist only in the Android app. */
export const isAndroidApp = (): boolean => Capacitor.getPlatform() === 'android';

export interface PickedNativeFile {
  filePath?: string;
  /** The poster image of a video. */
  posterPath?: string;
  name?: string;
  mimeType?: string;
}

interface MediaPickerPlugin {
  /** `files` is absent if the user picked nothing. The files stay readable until `cleanupFiles`. */
  pickMedia(options: { limit: number }): Promise<{ files?: PickedNativeFile[] }>;
  cleanupFiles(options: { filePaths: string[] }): Promise<void>;
}

interface VideoOptimizerPlugin {
  optimizeVideo(options: { filePath: string; targetHeight: 720 | 480 }): Promise<{ optimized: boolean; filePath?: string }>;
  cleanupOptimizedVideo(options: { filePath: string }): Promise<void>;
}

export const KelumiMediaPicker = registerPlugin<MediaPickerPlugin>('KelumiMediaPicker');
export const KelumiVideoOptimizer = registerPlugin<VideoOptimizerPlugin>('KelumiVideoOptimizer');
