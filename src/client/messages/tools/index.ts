export { ChatTools } from './ChatTools.tsx';
export { VideoNoteBubble } from './camera/VideoNoteBubble.tsx';
export { MessageComposer } from './composer/MessageComposer.tsx';
export { MESSAGE_FIELD } from './composer/TextBar.tsx';
export { ChatBackdrop } from './theme/ChatBackdrop.tsx';
export { useChatTheme } from './theme/chatTheme.ts';
export type * from './types.ts';
export { VoiceNoteBubble } from './voice/VoiceNoteBubble.tsx';
