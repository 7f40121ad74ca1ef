import { announce } from '#/client/common/settingsPanel.ts';
import { isAndroidApp } from '#/services/device/nativePlugins.ts';

/** Opens the browser's print dialog, which can save the document as a PDF. `documents.css` hides the rest of the page. */
export function savePdf(): void {
  // The Android app's web view cannot print.
  if (isAndroidApp()) announce('Open Kelumi in a browser to download this document.', 'info');
  else window.print();
}
