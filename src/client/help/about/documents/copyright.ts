import {
  Award,
  CircleDollarSign,
  CircleQuestionMark,
  Copyright,
  Crown,
  Download,
  Globe,
  History,
  Info,
  MessageSquare,
  ShieldCheck,
  TriangleAlert,
  Upload,
  UserCheck,
  Users,
  Zap,
} from 'lucide-react';
import type { Policy } from './policy.ts';
import { savePdf } from './savePdf.ts';

/**
 * The Policy annotation makes the compiler check every nested block, so a misspelt field fails the
 * type check. Arrays carry the reading order: the review steps and the escalating sanctions make
 * sense only in this sequence. The "record" and "line" lists read as running sentences, so just
 * their first item is capitalised ("Videos", "photos"); moving another item to the front means
 * changing its case. Double asterisks mark emphasis inside a string and must stay in pairs. Icons
 * and savePdf are stored as references, not called here, so loading the module draws nothing and
 * starts no download.
 */
export const COPYRIGHT: Policy = {
  badge: 'Intellectual Property',
  title: 'COPYRIGHT POLICY',
  subtitle: 'Last Updated: July 6, 2026',
  introduction:
    'Welcome. Kelumi exists to help creators share their own work, protect it and earn from it. A healthy creator economy begins with respect for intellectual property.',
  scope:
    'This policy explains how we handle copyrighted content, which rights creators have, what you may and may not upload, and how disputes are resolved. By using Kelumi, you agree to it.',
  legal: true,
  sections: [
    {
      title: 'Our Commitment',
      icon: Award,
      blocks: [
        'Creators should be rewarded for their work, not exploited for it. We take copyright infringement seriously.',
        'We also respect fair discussion, commentary, education, criticism and every other lawful use. Protecting one voice must not silence another.',
      ],
    },
    {
      title: 'What Copyright Protects',
      icon: Copyright,
      blocks: [
        'Copyright protects original works, from a film to a phone snapshot. Among them are:',
        {
          items: [
            'Videos',
            'photos',
            'artwork',
            'music',
            'sound recordings',
            'films',
            'articles',
            'books',
            'illustrations',
            'animations',
            'software',
            'podcasts',
            'graphic designs',
            'logos where applicable',
            'educational materials',
            'digital products',
          ],
          as: 'record',
        },
        { text: 'The person who made a work usually owns it, unless the rights were transferred to someone else.', as: 'note' },
      ],
    },
    {
      title: 'What You May Upload',
      icon: Upload,
      blocks: [
        'You may upload content that:',
        {
          items: [
            'You made yourself',
            'You own',
            'You have permission to use',
            'You may legally distribute, for example because its copyright has expired',
          ],
        },
        'Uploading does not transfer your rights to anyone. **You remain the owner of your work.**',
      ],
    },
    {
      title: 'What You May Not Upload',
      icon: TriangleAlert,
      tone: 'danger',
      blocks: [
        { text: '**Do not upload content that you have no legal right to share.**', as: 'danger' },
        'It makes no difference how easy the file was to find. Examples are:',
        {
          items: [
            'Films copied from streaming services',
            'Television shows or whole music albums',
            'Paid online courses',
            "Another person's artwork",
            'Premium content taken from another creator',
            'Videos downloaded from another site and passed off as your own',
            'Short videos from other apps, re-uploaded without permission',
            'Books without authorisation',
            'Pirated software and paid templates',
            'Stock photos without a licence',
            'Watermarked content with the watermark removed',
            'AI reproductions that unlawfully imitate protected works',
          ],
        },
      ],
    },
    {
      title: 'Who Owns What You Upload',
      icon: UserCheck,
      blocks: [
        '**You keep the ownership of everything that you upload.** Kelumi needs only a limited licence from you.',
        'Its main purposes are:',
        {
          items: [
            'To display and store your content',
            'To recommend and distribute it within the Platform',
            'To create previews and thumbnails',
            'To process it technically, so that it plays on different devices and networks',
          ],
        },
        'Kelumi does not claim to own your work. The Terms of Service contain the whole licence.',
      ],
    },
    {
      title: 'Creator Protection',
      icon: ShieldCheck,
      blocks: [
        'If someone takes advantage of your work, you can report:',
        {
          items: [
            'Stolen videos and copied articles',
            'Re-uploaded photos and premium content',
            'Accounts that impersonate you',
            'Commercial use that you did not authorise',
            'Reposts that break the rules of the Platform',
          ],
        },
        'We investigate reports as quickly as reasonably possible.',
      ],
    },
    {
      title: 'Premium Content Protection',
      icon: Crown,
      blocks: [
        'People pay for premium content, and the creator counts on that income. **You must not:**',
        {
          items: [
            'Record premium videos from the screen to pass them on',
            'Share downloads that you bought',
            'Upload purchased premium content elsewhere',
            "Sell another creator's premium content",
            'Get around the payment, or share private access links',
          ],
        },
        { text: 'Violations may be met with immediate enforcement.', as: 'danger' },
      ],
    },
    {
      title: 'AI-Generated Content',
      icon: Zap,
      blocks: [
        'A tool does not change the rules. You may not use AI to:',
        {
          items: [
            "Recreate another person's artwork",
            "Copy an author's writing",
            "Clone a musician's songs or voice",
            'Reproduce commercial designs',
            'Make near-identical copies that deceive people or replace the original maker',
          ],
        },
        { text: '"The AI made it" is no excuse. The person who publishes is responsible.', as: 'note' },
      ],
    },
    {
      title: 'Fair Use and Exceptions',
      icon: ShieldCheck,
      blocks: [
        'Many laws allow the use of parts of a work without permission for certain purposes, such as:',
        { items: ['Commentary', 'criticism', 'education', 'research', 'news reporting', 'parody', 'review'], as: 'line' },
        {
          text: 'What is lawful depends on where you are. We weigh these factors when we review a report, but we do not make legal determinations.',
          as: 'note',
        },
      ],
    },
    {
      title: 'Attribution ≠ Permission',
      icon: Info,
      tone: 'danger',
      blocks: [
        'Naming the creator is polite, but it does not give you the right to use the work.',
        'We often see lines like these under uploads:',
        {
          items: ['"Credit to the owner"', '"No infringement intended"', '"I do not own this"', '"For promotion only"'],
          as: 'phrases',
        },
        'None of them replaces permission. Ask first, and keep the reply.',
      ],
    },
    {
      title: 'Reporting Infringement',
      icon: TriangleAlert,
      blocks: [
        'If your work appears on Kelumi without your permission, send us a copyright report. To flag the post at once, choose Report in its menu.',
        'For a quick review, it should contain:',
        {
          items: [
            'Your full name and contact information',
            'A description of your work and, if available, where it can be found',
            'The address of the content on Kelumi that you believe infringes it',
            'The reason why it infringes your rights',
            'A declaration that your report is accurate and made in good faith',
          ],
        },
        { text: 'A false report may itself violate this policy.', as: 'danger' },
      ],
    },
    {
      title: 'How We Review Reports',
      icon: History,
      blocks: [
        'A review may take these steps:',
        {
          items: [
            'We acknowledge your report and begin the review.',
            'We ask for more information if we need it.',
            'We temporarily restrict the reported content while we investigate.',
            'We notify the person who uploaded it.',
            'We decide, based on the information we have and the applicable law.',
          ],
        },
        { text: 'Every report is reviewed individually.', as: 'note' },
      ],
    },
    {
      title: 'Counter-Notices and Repeat Infringers',
      icon: MessageSquare,
      blocks: [
        {
          title: 'If your content was removed by mistake',
          blocks: [
            'You can send us a counter-notice. It should contain:',
            {
              items: [
                'Your contact information, and which content was removed',
                'Why you believe that the removal was wrong, with evidence where available',
                'A declaration that what you say is true',
              ],
            },
            { text: 'Knowingly false counter-notices lead to enforcement.', as: 'danger' },
          ],
        },
        {
          title: 'If infringement is repeated',
          blocks: [
            'Our actions escalate:',
            {
              items: [
                'Educational warnings',
                'Content removal',
                'Temporary upload restrictions',
                'Suspension of earnings',
                'Suspension or revocation of the creator badge',
                'Suspension or permanent termination of the account',
              ],
            },
            'How far we go depends on the nature, the frequency and the impact of the violations.',
          ],
        },
      ],
    },
    {
      title: 'Impersonation and Business Content',
      icon: Users,
      blocks: [
        {
          title: 'Impersonation and content theft',
          blocks: [
            "Another creator's work and name are not yours to borrow. **You must not:**",
            {
              items: [
                "Re-upload someone else's work as your own",
                'Remove watermarks',
                'Edit screenshots to claim ownership',
                "Pose as the creator, or copy another creator's profile or branding",
              ],
            },
            'Such conduct breaks both this policy and the Community Guidelines.',
          ],
        },
        {
          title: 'Business accounts',
          blocks: [
            'A business must hold the rights to everything that it publishes:',
            {
              items: ['Logos', 'Product images', 'Advertisements', 'Promotional videos', 'Marketing materials', 'Music used in campaigns'],
            },
            'It answers for its advertising material, even if an agency produced it.',
          ],
        },
      ],
    },
    {
      title: 'Earnings and Detection',
      icon: CircleDollarSign,
      blocks: [
        {
          title: 'Copyright and earnings',
          blocks: [
            'You may not earn from content that you have no right to earn from. Where infringing content has made money, we may:',
            {
              items: [
                'Suspend the payouts related to it',
                'Stop the content from earning',
                'Freeze its earnings during an investigation',
                'Take further action once a violation is confirmed',
              ],
            },
          ],
        },
        {
          title: 'Automated detection',
          blocks: [
            'We may use automated systems, some of them assisted by AI, that look for:',
            {
              items: [
                'Duplicate uploads',
                'Material that was removed before',
                'Removed watermarks',
                'Known patterns of piracy',
                'Mass reposting',
                'Suspicious earning activity',
              ],
            },
            'These systems assist human reviewers. They do not take every final decision.',
          ],
        },
      ],
    },
    {
      title: 'International Rules and False Claims',
      icon: Globe,
      blocks: [
        {
          title: 'International compliance',
          blocks: [
            'Copyright law differs from country to country, and a dispute may follow the law of the relevant jurisdiction. We comply with lawful requests of the competent authorities.',
          ],
        },
        {
          title: 'False claims',
          tone: 'danger',
          blocks: [
            'Reporting exists to protect creators, not to win an argument. **You must not use it to:**',
            {
              items: [
                'Silence criticism',
                'Claim ownership fraudulently or harass competitors',
                'Have lawful content removed through dishonest reports',
              ],
            },
            { text: 'Knowingly false complaints lead to enforcement against the person who made them.', as: 'danger' },
          ],
        },
      ],
    },
    {
      title: 'Education and Support',
      icon: CircleQuestionMark,
      blocks: [
        {
          title: 'Education first',
          blocks: [
            'Many people infringe copyright without knowing it. For a first or minor violation we may explain the rules before we penalise anyone, and we may offer material to learn from.',
          ],
        },
        {
          title: 'Contact copyright support',
          tone: 'accent',
          boxed: true,
          blocks: [
            'Send questions and reports through the copyright section of the Help Centre, when it is available, or through other official support channels. Include as much information as you can.',
          ],
        },
      ],
    },
  ],
  closing: {
    title: 'Our Commitment to Creators',
    blocks: [
      'Behind every post is someone who learned a craft, tried, failed and tried again.',
      'That effort deserves respect, whether it is seen by ten people or by ten million.',
      { text: 'Create freely. Your work is yours.', as: 'accent' },
    ],
  },
  button: {
    label: 'Download Copyright Policy Document (PDF)',
    icon: Download,
    onClick: savePdf,
  },
};
