/*
 * Turns the one `tool` value of a chat into the overlay that belongs to it. As `tool` has a single
 * `kind`, at most one overlay is open at a time, and opening another replaces it. Every overlay
 * gets `onClose`, while results go back through the callbacks in the props.
 */
import { LazyOverlay, OverlaySlot, onDemand } from '#/client/kit/index.ts';
import type { ChatToolsProps } from './types.ts';

const ChatCameraModal = onDemand(() => import('./camera/ChatCameraModal.tsx'));
const ConversationDetailsPanel = onDemand(() => import('./details/ConversationDetailsPanel.tsx'));
const GallerySendSheet = onDemand(() => import('./gallery/GallerySendSheet.tsx'));
const LockedOfferModal = onDemand(() => import('./offer/LockedOfferModal.tsx'));
const StickerOptionsSheet = onDemand(() => import('./picker/StickerOptionsSheet.tsx'));
const ReportMessageDialog = onDemand(() => import('./report/ReportMessageDialog.tsx'));
const ChatThemeSheet = onDemand(() => import('./theme/ChatThemeSheet.tsx'));
const ChatMediaViewer = onDemand(() => import('./viewer/ChatMediaViewer.tsx'));
const ViewOnceViewer = onDemand(() => import('./viewOnce/ViewOnceViewer.tsx'));

/** The overlays of a conversation. Each loads when first opened; those with fields or settings then keep them until the chat closes. */
export function ChatTools(props: ChatToolsProps) {
  const { tool, onClose, chat, messages, isPersistent, onSendMedia, onSendDisappearingMedia } = props;
  // Shared by the gallery and the camera, the two overlays that send media files.
  const senders = { onClose, onSendMedia, onSendDisappearingMedia };
  // Where an overlay needs data from its tool, `open` receives the tool itself instead of `true`,
  // and the render function takes the fields from it. The report dialog stays mounted through
  // `keep`, so it gets a null id while closed. The sticker sheet and the media viewer are keyed by
  // their item, so a different one starts with fresh state. The viewer's message is matched by
  // `id` or `clientPendingId`, because the item may have been opened under either. The view-once
  // viewer has no slot: it is mounted only while its tool is set, so nothing of it outlasts
  // closing.
  return (
    <>
      <OverlaySlot open={tool?.kind === 'gallery'} keep onClose={onClose}>
        {(isOpen) => <GallerySendSheet isOpen={isOpen} recipientName={chat.name} isPersistent={isPersistent} {...senders} />}
      </OverlaySlot>
      <OverlaySlot open={tool?.kind === 'camera'} keep onClose={onClose}>
        {(isOpen) => <ChatCameraModal isOpen={isOpen} chat={chat} isPersistent={isPersistent} {...senders} />}
      </OverlaySlot>
      <OverlaySlot open={tool?.kind === 'offer'} keep onClose={onClose}>
        {(isOpen) => <LockedOfferModal isOpen={isOpen} onClose={onClose} onDropOffer={props.onDropOffer} />}
      </OverlaySlot>
      <OverlaySlot open={tool?.kind === 'details'} keep onClose={onClose}>
        {(isOpen) => <ConversationDetailsPanel isOpen={isOpen} {...props} />}
      </OverlaySlot>
      <OverlaySlot open={tool?.kind === 'report' && tool} keep onClose={onClose}>
        {(isOpen, { messageId }) => <ReportMessageDialog messageId={isOpen ? messageId : null} onClose={onClose} />}
      </OverlaySlot>
      <OverlaySlot open={tool?.kind === 'theme'} onClose={onClose}>
        {(isOpen) => <ChatThemeSheet isOpen={isOpen} onClose={onClose} />}
      </OverlaySlot>
      <OverlaySlot open={tool?.kind === 'sticker' && tool} onClose={onClose}>
        {(isOpen, { url }) => <StickerOptionsSheet key={url} isOpen={isOpen} stickerUrl={url} onClose={onClose} />}
      </OverlaySlot>
      <OverlaySlot open={tool?.kind === 'media' && tool} onClose={onClose}>
        {(isOpen, { item }) => (
          <ChatMediaViewer
            key={item.messageId}
            isOpen={isOpen}
            imageItem={item}
            message={messages.find(({ id, clientPendingId }) => id === item.messageId || clientPendingId === item.messageId)}
            partnerId={chat.backendRecipientId}
            onClose={onClose}
            onSendReply={props.onSendReply}
            onSendReaction={props.onSendReaction}
          />
        )}
      </OverlaySlot>
      {tool?.kind === 'viewOnce' && (
        <LazyOverlay onCancel={onClose}>
          <ViewOnceViewer message={tool.message} onComplete={() => props.onViewOnceComplete(tool.message)} onClose={onClose} />
        </LazyOverlay>
      )}
    </>
  );
}
