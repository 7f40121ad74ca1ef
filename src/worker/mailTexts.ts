/*
 * Builds the subject, plain text and HTML of a one-time code mail from the decrypted payload. Both
 * bodies share the same sentences, so a change of wording reaches both.
 */
import type { CodeMailPayload } from '../server/mailCore.ts';

interface MailText {
  subject: string;
  text: string;
  html: string;
}

/** Renders the mail for a one-time code. The code is the first number in its text. */
export function codeMail({ otpCode, expiresAt, channel }: CodeMailPayload, subject: string | null): MailText {
  const isReset = channel === 'password_reset';
  const lead = isReset ? 'Your code for a new Kelumi password:' : 'Your Kelumi code:';
  // Rounded to the nearest minute but never below 1: 90 seconds left gives 2, and 20 seconds gives
  // 1 instead of 0. The time counts from rendering, so a mail that was retried late states a
  // shorter validity.
  const minutes = Math.max(1, Math.round((expiresAt - Date.now()) / 60_000));
  const validity = `It works for ${minutes === 1 ? 'one more minute' : `${minutes} minutes`}, once. Never give it to anyone, not even to us.`;
  const ignore = isReset
    ? 'If you did not ask for a new password, ignore this mail: your old one stays.'
    : 'If you did not ask for a code, ignore this mail.';
  // Only a null subject gets the default; an empty one is kept.
  return {
    subject: subject ?? 'Your Kelumi code',
    text: `${lead} ${otpCode}\n\n${validity}\n${ignore}\n`,
    html: `<div style="background:#09090b;padding:32px 16px;font-family:'Plus Jakarta Sans',Helvetica,Arial,sans-serif">
<div style="max-width:420px;margin:0 auto;background:#18181b;border-radius:22px;padding:32px;color:#d4d4d8;font-size:15px;line-height:1.5">
<p style="margin:0 0 24px;color:#ffae00;font-size:20px;font-weight:800">Kelumi</p>
<p style="margin:0 0 8px">${lead}</p>
<p style="margin:0 0 24px;color:#ffffff;font-size:36px;font-weight:800;letter-spacing:6px">${otpCode}</p>
<p style="margin:0 0 12px">${validity}</p>
<p style="margin:0;color:#a1a1aa">${ignore}</p>
</div></div>`,
  };
}
