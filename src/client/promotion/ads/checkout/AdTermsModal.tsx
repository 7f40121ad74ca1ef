/*
 * Asks for agreement to the advertising terms before checkout goes on. The clauses are built with
 * the campaign's formatted amount and listed in a scrollable dialog, with the consent box and the
 * buttons in its footer. Accepting is possible only while the box is ticked; it closes the dialog
 * first and then hands over to the parent. Nothing here records the consent or starts a payment.
 */
import { useState } from 'react';
import { Button, Dialog } from '#/client/kit/index.ts';
import { ConsentBox } from '../ConsentBox.tsx';

interface AdTermsModalProps {
  isOpen: boolean;
  onClose(): void;
  /** Called after `onClose`. */
  onAccept(): void;
  /**
   * Already formatted for display. It is put into the budget clause as it stands, so the caller
   * must pass the same total that the preview shows.
   */
  campaignAmountFormatted: string;
}

/**
 * Pairs of heading and text. The headings also serve as React keys, so each must be unique. Only
 * the second clause depends on the amount.
 */
const clauses = (amount: string): [heading: string, text: string][] => [
  [
    '1. Content Compliance',
    'Every promoted post or reel must follow the Kelumi Community Guidelines and our commercial advertising standards. Prohibited or infringing content is removed at once.',
  ],
  [
    '2. Budget & Delivery Pacing',
    `Your campaign budget (${amount}) is spread over the audience and the duration that you chose. Pacing adapts to deliver your impressions.`,
  ],
  [
    '3. Payment & Non-Refundable Spend',
    'Impressions, clicks and profile views are not refunded once they have been served. You authorise Kelumi to debit your Advert Wallet or the payment method that you chose.',
  ],
  [
    '4. Cancellation Policy',
    'You can pause or end an active campaign at any time under My Promotions. Any unspent balance stays in your Advert Wallet for later campaigns.',
  ],
];

export function AdTermsModal({ isOpen, onClose, onAccept, campaignAmountFormatted }: AdTermsModalProps) {
  // Starts ticked. The choice outlives closing while the component stays mounted, so a box that
  // was cleared is still clear, and the button still disabled, at the next opening.
  const [hasAgreed, setAgreed] = useState(true);
  // `onClose` resets the parent's overlay. Running it first means that it cannot undo whatever
  // `onAccept` may open.
  const accept = () => {
    onClose();
    onAccept();
  };
  return (
    <Dialog
      open={isOpen}
      onClose={onClose}
      disablePointerDismissal
      title="Advertising Terms & Conditions"
      closeLabel="Close Terms"
      size="wide"
      footer={
        <>
          <ConsentBox checked={hasAgreed} onChange={setAgreed} className="mb-1 px-2">
            I have read and agree to the Kelumi Advertising Terms, Billing Policies, and Community Guidelines.
          </ConsentBox>
          <div className="flex flex-wrap-reverse gap-2 *:grow *:px-3 *:text-sm">
            <Button onClick={onClose} className="bg-raised">
              Cancel
            </Button>
            <Button variant="accent" disabled={!hasAgreed} onClick={accept}>
              Agree & Proceed to Checkout
            </Button>
          </div>
        </>
      }
    >
      <p className="text-sm text-muted">Please review and accept our advertising terms to proceed</p>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: without a focusable element, the keyboard could not scroll the terms */}
      <ol tabIndex={0} className="mt-4 flex flex-col gap-4 rounded-card bg-white/4 p-4">
        {clauses(campaignAmountFormatted).map(([heading, text]) => (
          <li key={heading}>
            <h3 className="text-xs font-extrabold tracking-wide text-white uppercase">{heading}</h3>
            <p className="mt-1 text-sm">{text}</p>
          </li>
        ))}
      </ol>
    </Dialog>
  );
}
