import { CircleAlert, Trash2 } from 'lucide-react';
import { Button, IconButton } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { MessageComposerProps } from '../types.ts';
import { removeUnsent, resend, unsentRecordings } from './unsentRecordings.ts';

const NAMES = { audio: 'Voice note', image: 'Photo', video: 'Video', video_note: 'Video note' };

type UnsentListProps = Pick<MessageComposerProps, 'onSendVoiceNote' | 'onSendMedia'> & { chatKey: string };

export function UnsentList({ chatKey, onSendVoiceNote, onSendMedia }: UnsentListProps) {
  const unsent = useStore(unsentRecordings, ({ list }) => list).filter((one) => one.chatKey === chatKey);
  if (unsent.length === 0) return null;
  return (
    <ul aria-label="Not sent" className="mx-3 mt-2 max-h-40 divide-y divide-hairline overflow-y-auto rounded-card bg-card">
      {unsent.map(({ id, recording, isSending }) => (
        <li key={id} className="flex items-center gap-2 py-1 pr-2 pl-3">
          <CircleAlert aria-hidden size={18} className="shrink-0 text-red-soft" />
          <p className="min-w-0 flex-1 truncate text-sm font-semibold text-white">
            {NAMES[recording.type]} not sent
            {recording.type === 'audio' && <span className="ml-2 font-normal text-muted tabular-nums">{recording.duration}</span>}
          </p>
          <IconButton label="Discard" icon={Trash2} iconSize={18} variant="faint" disabled={isSending} onClick={() => removeUnsent(id)} />
          <Button
            size="small"
            variant="white"
            loading={isSending}
            onClick={() => resend(id, () => (recording.type === 'audio' ? onSendVoiceNote(recording) : onSendMedia(recording)))}
          >
            Send
          </Button>
        </li>
      ))}
    </ul>
  );
}
