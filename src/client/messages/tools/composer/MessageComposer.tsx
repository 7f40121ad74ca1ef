import { useEffect, useRef, useState } from 'react';
import { triggerHaptic } from '../../chatMessage.ts';
import type { MessageComposerProps, VoiceNote } from '../types.ts';
import { ViewOnceToggle } from '../ViewOnceToggle.tsx';
import { RecordingPanel } from '../voice/RecordingPanel.tsx';
import { useVoiceRecorder } from '../voice/useVoiceRecorder.ts';
import { MicrophoneButton } from './MicrophoneButton.tsx';
import { TextBar } from './TextBar.tsx';
import { UnsentList } from './UnsentList.tsx';
import { chatKeyOf, keepUnsent } from './unsentRecordings.ts';

/** The microphone appears where the user has just tapped, so it ignores presses for a moment. */
const COOLDOWN_MS = 1200;
const COOLDOWN_AFTER_TEXT_MS = 500;

/** The foot of a conversation: the text bar, or the recording panel while a voice note is being recorded. */
export function MessageComposer(props: MessageComposerProps) {
  const { chat, onSendVoiceNote, onSendMedia, onSendDisappearingMedia } = props;
  const [chatKey] = useState(() => chatKeyOf(chat));
  const keep = (note: VoiceNote) => keepUnsent(chatKey, { type: 'audio', ...note });
  const recorder = useVoiceRecorder(keep);
  const isIdle = recorder.recordingState === 'idle';
  const [viewOnce, setViewOnce] = useState(false);

  const microphoneReadyAt = useRef(0);
  useEffect(() => {
    if (isIdle) microphoneReadyAt.current = performance.now() + COOLDOWN_MS;
  }, [isIdle]);
  const sendText = () => {
    microphoneReadyAt.current = performance.now() + COOLDOWN_AFTER_TEXT_MS;
    props.onSendMessage();
  };

  const sendVoiceNote = async () => {
    setViewOnce(false);
    const note = await recorder.finishRecording();
    if (!note) return;
    if (viewOnce && onSendDisappearingMedia) {
      triggerHaptic('send_voice');
      onSendDisappearingMedia({ type: 'audio', ...note });
    } else if ((await onSendVoiceNote(note)) === false) keep(note);
  };

  return (
    <div className="relative shrink-0 border-t border-hairline bg-ground pb-[env(safe-area-inset-bottom)]">
      <UnsentList chatKey={chatKey} onSendVoiceNote={onSendVoiceNote} onSendMedia={onSendMedia} />
      {isIdle ? (
        <TextBar
          {...props}
          onSendMessage={sendText}
          microphone={
            <MicrophoneButton isCoolingDown={() => performance.now() < microphoneReadyAt.current} onStart={recorder.startRecording} />
          }
        />
      ) : (
        <RecordingPanel
          recorder={recorder}
          onSend={sendVoiceNote}
          viewOnceToggle={
            onSendDisappearingMedia && (
              <ViewOnceToggle
                label="Toggle View Once (1) Voice Note"
                isOn={viewOnce}
                onChange={setViewOnce}
                onNotice="View Once voice note enabled 👁️"
                offNotice="Standard voice note mode"
              />
            )
          }
        />
      )}
    </div>
  );
}
