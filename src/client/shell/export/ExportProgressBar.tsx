/*
 * Shows a banner while a post's media is being saved, and keeps it after a failure until the
 * export state is cleared. Everything is derived from the export state in the publishing store,
 * and the single button calls `cancelWatermarkedExport` whether it reads "Cancel" or "Done".
 */
import { CheckCircle2, CircleAlert, Download } from 'lucide-react';
import { Banner, Button, cx, ProgressBar } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { type ExportState, publishing } from '#/services/state/publishing.ts';
import { cancelWatermarkedExport } from './exportRunner.ts';

/**
 * The limits belong to the later stage: 39 is still preparing, 40 adds the attribution and 85 is
 * ready.
 */
function stageAt({ progress, media }: ExportState): string {
  if (progress < 40) return `Preparing your Kelumi ${media}...`;
  return progress < 85 ? 'Adding creator attribution...' : `Your ${media} is ready`;
}

/** The progress of saving a post's media. */
export default function ExportProgressBar() {
  // Renamed because `export` is a reserved word.
  const state = useStore(publishing, ({ export: running }) => running);
  const { isExporting, progress, stageMessage, isError, media } = state;
  if (!isExporting && !isError) return null;
  const isDone = progress >= 100;
  // Rounding can run ahead of `isDone`: at 99.6 the title reads 100%, but the button still says
  // "Cancel".
  const title = isError ? `We couldn't prepare this ${media} right now.` : `${Math.round(progress)}% ${stageMessage || 'Saving...'}`;
  return (
    <Banner
      // Most videos are saved from a viewer.
      position="front"
      icon={isError ? CircleAlert : isDone ? CheckCircle2 : Download}
      variant={isError ? 'danger' : isDone ? 'success' : 'accent'}
      title={title}
      className={cx('flex-wrap gap-y-1.5 tabular-nums', !isError && !isDone && 'motion-safe:[&_svg]:animate-bounce')}
      action={
        <>
          <Button variant="quiet" size="small" onClick={cancelWatermarkedExport} className="-ml-2">
            {isDone ? 'Done' : 'Cancel'}
          </Button>
          <div className="grid w-full gap-2 pr-3 pb-0.5 pl-1">
            {!isError && <ProgressBar percent={progress} label="Export" />}
            <p className="flex gap-3 text-xs text-muted">
              {!isError && stageAt(state)}
              <span className="ml-auto font-bold whitespace-nowrap">KELUMI EXPORT</span>
            </p>
          </div>
        </>
      }
    />
  );
}
