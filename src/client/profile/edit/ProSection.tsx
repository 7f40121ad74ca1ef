/*
 * Offers the customization tools of a paid or test plan: audio introduction, video avatar, cover,
 * theme and button finish. Each card wraps its requests in `useOperation`, which blocks a second
 * run, toasts the text that the operation resolves to and reports failures. All cards write to one
 * error box at the top of the section, so a new operation clears the message of the last one. The
 * cards draw from `profile` and do not change it themselves, so a result becomes visible when a
 * new `profile` arrives.
 */
import { Check, Mic, Pause, Play, Square, Trash2, Upload } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import AnimatedAvatar from '#/client/common/AnimatedAvatar.tsx';
import { Button, Card, cx, ErrorBox, IconButton, pickFiles, Switch, Tag, useRecorder } from '#/client/kit/index.ts';
import { identityKey, StaleResponse } from '#/services/accountScope.ts';
import { failureText, notify, notifyFailure } from '#/services/lib/index.ts';
import { finishOf, PROFILE_BUTTON_STYLES, PROFILE_THEME_PRESETS } from '../looks.ts';
import type { Profile } from '../profile.ts';
import { useIntroPlayer } from '../useAudioPreview.ts';
import { MAX_INTRO_SECONDS } from './audioIntro.ts';
import { type Entitlement, setProSandbox } from './entitlement.ts';
import {
  removeAudioIntro,
  removeHeaderMedia,
  removeVideoAvatar,
  saveRecordedIntro,
  selectProfileButtonStyle,
  selectProfileThemePreset,
  uploadAudioIntro,
  uploadHeaderMedia,
  uploadVideoAvatar,
} from './mediaOperations.ts';

/** Runs one operation at a time and announces its outcome. */
function useOperation(fallback: string, onError: (text: string) => void) {
  // Each call of the hook has its own flag. Operations of different cards can therefore overlap,
  // while two of the same hook cannot.
  const [isBusy, setBusy] = useState(false);
  // `operation` must resolve to the text for the success toast. `run` itself handles a rejection,
  // so callers need not catch it.
  const run = async (operation: () => Promise<string>) => {
    if (isBusy) return;
    setBusy(true);
    onError('');
    await operation().then(notify, (error: unknown) => {
      // Ends a stale response quietly, with neither error text nor toast. The return leaves just
      // this handler, so the busy flag is still cleared below.
      if (error instanceof StaleResponse) return;
      onError(failureText(error, fallback));
      notifyFailure(error, fallback);
    });
    setBusy(false);
  };
  const pick = async (accept: string, operation: (file: File) => Promise<string>) => {
    // The file picker can stay open for a long time. Comparing the identity before and after keeps
    // a file chosen under one account from being uploaded to another.
    const account = identityKey();
    const [file] = await pickFiles({ accept });
    // No file means that nothing was picked, and nothing happens. `run` is not awaited, so `pick`
    // resolves before the upload has finished.
    if (file && account === identityKey()) run(() => operation(file));
  };
  return { isBusy, run, pick };
}

interface CardProps {
  profile: Profile;
  /**
   * An empty text clears the shared error box.
   */
  onError(text: string): void;
}

/** The customization that a Creator Pro or Creator Elite plan unlocks. */
export function ProSection({ profile, entitlement }: { profile: Profile; entitlement: Entitlement }) {
  const [mediaError, setMediaError] = useState('');
  // The same two props go to the four media and look cards below, which gives them one common
  // error box.
  const card = { profile, onError: setMediaError };
  return (
    <section className="mt-8 grid grid-cols-1 gap-3">
      <ErrorBox>{mediaError}</ErrorBox>
      <h3 className="flex items-center justify-between gap-2 px-1 font-extrabold text-white">
        Profile Customization (Pro Suite)
        <span className="accent rounded-full px-2.5 py-0.5 text-xs">{entitlement.plan === 'creator_elite' ? 'Elite' : 'Pro'}</span>
      </h3>
      {entitlement.isTestMode && <SandboxCard wasOn={entitlement.isSandboxOn} onError={setMediaError} />}
      <IntroCard {...card} />
      <VideoAvatarCard {...card} />
      <CoverCard {...card} />
      <LookCards {...card} />
    </section>
  );
}

const ToolCard = ({ title, text, tag, children }: { title: string; text: string; tag?: string; children: ReactNode }) => (
  <Card heading="h4" title={title} text={text} aside={tag && <Tag>{tag}</Tag>}>
    <div className="flex flex-wrap items-center gap-2">{children}</div>
  </Card>
);

const RemoveButton = (props: { label: string; disabled: boolean; onClick(): void }) => (
  <IconButton {...props} icon={Trash2} iconSize={18} className="-mr-2 ml-auto text-red-soft!" />
);

function SandboxCard({ wasOn, onError }: { wasOn: boolean; onError(text: string): void }) {
  // Starts from the loaded entitlement and is then kept here. A later change of `wasOn` is not
  // picked up.
  const [isOn, setOn] = useState(wasOn);
  const { isBusy, run } = useOperation('Could not update Developer Sandbox.', onError);
  // The switch state changes only after the server has accepted it. `isOn` keeps the old value
  // throughout this call, even after `setOn`: starting from true, the message correctly says
  // "disabled".
  const toggleProSandbox = async () => {
    await setProSandbox(!isOn);
    setOn(!isOn);
    return `Creator Pro Sandbox ${isOn ? 'disabled' : 'enabled'}`;
  };
  // While the request runs, the switch already shows the target state. If it fails, `isOn` is
  // unchanged and the switch flips back.
  return (
    <div title="Toggle Developer Pro Sandbox" className="surface px-4 pt-4 pb-2">
      <Tag>Test Mode</Tag>
      <Switch
        label="Developer Pro Sandbox"
        hint="Instant access to test all Pro customizations without paying."
        checked={isBusy ? !isOn : isOn}
        onChange={() => run(toggleProSandbox)}
      />
    </div>
  );
}

/**
 * The keys are the reasons that `useRecorder` passes to `onFailure`, which looks its message up
 * here directly.
 */
const RECORDER_FAILURES = {
  unsupported: 'Microphone recording not supported on this device',
  recorder: 'Microphone recording not supported on this device',
  denied: 'Microphone access was denied or is unavailable',
};

/**
 * Playback and recording exclude each other: starting a recording stops the player, and "Play
 * Test" is disabled while one runs.
 */
function IntroCard({ profile: { audioIntroUrl, audioIntroDuration }, onError }: CardProps) {
  const { isBusy, run, pick } = useOperation('Could not save the audio introduction.', onError);
  const player = useIntroPlayer(audioIntroUrl);
  const recorder = useRecorder({
    maxSeconds: MAX_INTRO_SECONDS,
    timeSliceMs: 200,
    audioBitsPerSecond: 64_000,
    // The recording is saved as soon as the recorder hands it over, with no step to confirm it.
    onDone: (recording) => run(() => saveRecordedIntro(recording)),
    onFailure: (reason) => notify(RECORDER_FAILURES[reason], 'error'),
  });
  // Wraps an action in a click handler that stops playback first. Otherwise the old introduction
  // could sound into the microphone or play on while it is being replaced or deleted.
  const silently = (action: () => unknown) => () => {
    player.stop();
    action();
  };
  const isRecording = recorder.state === 'recording';
  // The button counts down: after 4 of the 15 seconds it shows 11s. The tag falls back to "Active"
  // when an introduction has no stored duration or one of 0.
  return (
    <ToolCard
      title="Audio Name Pronunciation & Intro"
      text="Record 15s voice note or pronunciation"
      tag={audioIntroUrl && (audioIntroDuration ? `${audioIntroDuration}s recorded` : 'Active')}
    >
      {isRecording ? (
        <Button size="small" variant="danger" icon={Square} onClick={recorder.stop} className="tabular-nums">
          Stop Recording ({MAX_INTRO_SECONDS - recorder.seconds}s)
        </Button>
      ) : (
        <Button
          size="small"
          variant="accent"
          icon={Mic}
          loading={isBusy || recorder.state === 'requesting'}
          onClick={silently(recorder.start)}
        >
          {audioIntroUrl ? 'Record New Intro' : 'Record Intro (15s)'}
        </Button>
      )}
      <Button size="small" icon={Upload} disabled={isBusy || isRecording} onClick={silently(() => pick('audio/*', uploadAudioIntro))}>
        Upload Audio
      </Button>
      {audioIntroUrl && (
        <>
          <Button size="small" icon={player.isPlaying ? Pause : Play} disabled={isRecording} onClick={player.toggle}>
            {player.isPlaying ? 'Stop Test' : 'Play Test'}
          </Button>
          <RemoveButton
            label="Delete audio introduction"
            disabled={isBusy || isRecording}
            onClick={silently(() => run(removeAudioIntro))}
          />
        </>
      )}
    </ToolCard>
  );
}

function VideoAvatarCard({ profile: { videoAvatarUrl }, onError }: CardProps) {
  // One flag covers both upload and removal, so neither can start while the other runs.
  const { isBusy, run, pick } = useOperation('Could not process video avatar', onError);
  return (
    <ToolCard title="Video Profile Picture" text="Short looping video in your circular avatar" tag={videoAvatarUrl && 'Video Active'}>
      {videoAvatarUrl && <AnimatedAvatar videoUrl={videoAvatarUrl} name="Video avatar" className="size-11 rounded-full object-cover" />}
      <Button size="small" icon={Upload} loading={isBusy} onClick={() => pick('video/*', uploadVideoAvatar)}>
        {videoAvatarUrl ? 'Replace Video Avatar' : 'Upload Video Avatar'}
      </Button>
      {videoAvatarUrl && (
        <RemoveButton label="Remove video avatar (restore photo)" disabled={isBusy} onClick={() => run(removeVideoAvatar)} />
      )}
    </ToolCard>
  );
}

function CoverCard({ profile: { bannerUrl, headerVideoUrl }, onError }: CardProps) {
  const { isBusy, run, pick } = useOperation('Could not process header media', onError);
  // A video wins if both are stored. With neither, the value is falsy, and the tag, the preview
  // and the remove button all disappear.
  const kind = headerVideoUrl ? 'Video Banner' : bannerUrl && 'Image Banner';
  return (
    <ToolCard title="Cover Banner / Background Video" text="Subtle ambient backdrop at top of profile" tag={kind}>
      {kind && (
        <AnimatedAvatar videoUrl={headerVideoUrl} imageUrl={bannerUrl} name="Cover" className="h-24 w-full rounded-card object-cover" />
      )}
      <Button size="small" icon={Upload} loading={isBusy} onClick={() => pick('image/*,video/*', uploadHeaderMedia)}>
        {kind ? 'Replace Banner/Video' : 'Upload Banner or Video'}
      </Button>
      {kind && <RemoveButton label="Remove banner or video" disabled={isBusy} onClick={() => run(removeHeaderMedia)} />}
    </ToolCard>
  );
}

function LookCards({ profile: { themePreset, buttonStyle }, onError }: CardProps) {
  // Theme and finish have separate operations, so saving one does not block the other. The
  // selected mark follows `profile` and not the tap, so it stays on the old choice until the
  // profile changes.
  const theme = useOperation('Could not save profile theme.', onError);
  const finish = useOperation('Could not save button style.', onError);
  return (
    <>
      <ToolCard title="Theme Tone Preset" text="Atmospheric background styling (strictly brand colours)">
        {PROFILE_THEME_PRESETS.map(({ id, label, description, swatches }) => (
          <Choice
            key={id}
            label={label}
            description={description}
            isSelected={id === themePreset}
            onSelect={() => theme.run(() => selectProfileThemePreset(id, label))}
          >
            <span className="mb-2 flex -space-x-1.5">
              {swatches.map((colour) => (
                <span key={colour} className="size-6 rounded-full ring-1 ring-white/25" style={{ backgroundColor: colour }} />
              ))}
            </span>
          </Choice>
        ))}
      </ToolCard>
      <ToolCard title="Button Style Finish" text="Choose between solid dark or glassy frosted buttons">
        {PROFILE_BUTTON_STYLES.map(({ id, label, description }) => (
          <Choice
            key={id}
            label={label}
            description={description}
            isSelected={id === buttonStyle}
            className={finishOf(id)}
            onSelect={() => finish.run(() => selectProfileButtonStyle(id, label))}
          />
        ))}
      </ToolCard>
    </>
  );
}

interface ChoiceProps {
  label: string;
  description: string;
  isSelected: boolean;
  onSelect(): void;
  className?: string;
  children?: ReactNode;
}

/**
 * Two choices fill a row: each takes half the width less 4px, which leaves room for the 8px gap of
 * the surrounding card. The check mark is hidden from screen readers because `aria-pressed`
 * already states the selection.
 */
const Choice = ({ label, description, isSelected, onSelect, className, children }: ChoiceProps) => (
  <button
    type="button"
    aria-pressed={isSelected}
    onClick={onSelect}
    className={cx('selectable flex w-[calc(50%-4px)] flex-col self-stretch p-3 text-left', className)}
  >
    {children}
    <span className="flex items-center gap-1 text-sm font-bold text-white">
      {label}
      {isSelected && <Check aria-hidden size={15} className="shrink-0 text-amber" />}
    </span>
    <span className="text-xs text-muted">{description}</span>
  </button>
);
