import { KelumiCameraModal } from '#/client/creation/index.ts';
import { LazyOverlay, OverlaySlot, onDemand } from '#/client/kit/index.ts';
import { notify, useStore } from '#/services/lib/index.ts';
import type { ReelItem } from '#/services/records.ts';
import { addReaction } from './localReactions.ts';
import type { ReactionReelRecord } from './reaction/reactionRecord.ts';
import { closeRecorder, closeReelSheet, jumpToReel, openReelSheet, reelsScreen, setReelFlag, useReelFlag } from './reelsScreen.ts';
import { soundOfReel } from './sound/reelSound.ts';
import { UndoDeletion } from './UndoDeletion.tsx';

const ReactionRecorder = onDemand(() => import('./reaction/ReactionRecorder.tsx'));
const ReelSheets = onDemand(() => import('./ReelSheets.tsx'));
const SoundDetailSheet = onDemand(() => import('./sound/SoundDetailSheet.tsx'));

const MAX_REELS_PER_SOUND = 30;

/** The sheets, the camera and the recorder that a reel can open. Each loads when it is first needed. */
export function ReelLayers({ reelList }: { reelList: ReelItem[] }) {
  const sheet = useStore(reelsScreen, (state) => state.sheet);
  const isMediaSheet = sheet?.name === 'sound' || sheet?.name === 'camera';
  return (
    <>
      {sheet?.name === 'sound' && <Sound reel={sheet.reel} reelList={reelList} />}
      {sheet?.name === 'camera' && (
        <LazyOverlay onCancel={closeReelSheet}>
          <KelumiCameraModal initialSound={soundOfReel(sheet.reel)} onClose={closeReelSheet} />
        </LazyOverlay>
      )}
      <OverlaySlot open={isMediaSheet ? null : sheet} onClose={closeReelSheet}>
        {(isOpen, { reel, name }) => <ReelSheets reel={reel} open={isOpen ? name : undefined} />}
      </OverlaySlot>
      <Recorder />
      <UndoDeletion />
    </>
  );
}

function Sound({ reel, reelList }: { reel: ReelItem; reelList: ReelItem[] }) {
  const sound = soundOfReel(reel);
  const isNamed = !sound.title.toLowerCase().startsWith('original sound - @');
  const reelsUsingSound = reelList.filter(({ id, musicTitle }) => id === reel.id || (isNamed && musicTitle === sound.title));
  return (
    <LazyOverlay onCancel={closeReelSheet}>
      <SoundDetailSheet
        sound={sound}
        reelsUsingSound={reelsUsingSound.slice(0, MAX_REELS_PER_SOUND)}
        onUseSound={() => openReelSheet('camera', reel)}
        onSelectReel={(id) => {
          closeReelSheet();
          jumpToReel(id);
        }}
        onClose={closeReelSheet}
      />
    </LazyOverlay>
  );
}

function publishReaction(record: ReactionReelRecord): void {
  addReaction(record);
  closeRecorder();
  jumpToReel(record.id);
  notify('Reaction published to feed.', 'gold', { subject: 'reaction' });
}

function Recorder() {
  const target = useStore(reelsScreen, (state) => state.reactionTarget);
  const isReelPaused = useReelFlag('userPausedReels', target?.reel.id);
  if (!target) return null;
  return (
    <LazyOverlay onCancel={closeRecorder}>
      <ReactionRecorder
        reel={target.reel}
        reelCurrentTime={target.seconds}
        isReelPaused={isReelPaused}
        onTogglePauseReel={() => setReelFlag('userPausedReels', target.reel.id)}
        onPublishReaction={publishReaction}
        onClose={closeRecorder}
      />
    </LazyOverlay>
  );
}
