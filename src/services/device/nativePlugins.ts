import { Capacitor, registerPlugin } from '@capacitor/core';

/** The phone app has its own picker and video optimizer on Android only. */
export const isAndroidApp = (): boolean => Capacitor.getPlatform() === 'android';

export interface PickedNativeFile {
  filePath?: string;
  /** A picture that shows the video. */
  posterPath?: string;
  name?: string;
  mimeType?: string;
}

interface MediaPickerPlugin {
  /** Without files when the user picked nothing. They stay readable until `cleanupFiles`. */
  pickMedia(options: { limit: number }): Promise<{ files?: PickedNativeFile[] }>;
  cleanupFiles(options: { filePaths: string[] }): Promise<void>;
}

interface VideoOptimizerPlugin {
  optimizeVideo(options: { filePath: string; targetHeight: 720 | 480 }): Promise<{ optimized: boolean; filePath?: string }>;
  cleanupOptimizedVideo(options: { filePath: string }): Promise<void>;
}

export const KelumiMediaPicker = registerPlugin<MediaPickerPlugin>('KelumiMediaPicker');
export const KelumiVideoOptimizer = registerPlugin<VideoOptimizerPlugin>('KelumiVideoOptimizer');
