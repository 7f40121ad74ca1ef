/*
 * Holds the privacy policy as one constant object of text, with no markup. The general statements
 * come first, then the sections, whose blocks may nest groups, lists and a pair of columns. The
 * Policy type checks the shape at compile time, while wording, order and capitals are left to
 * whoever edits the text. The only behaviour is the button: it hands over savePdf uncalled, so
 * that a click opens the print dialog, or shows a notice in the Android app. Icons are passed as
 * components, not as elements, which leaves their size and colour to the code that draws them.
 */
import {
  CircleQuestionMark,
  Download,
  Eye,
  Globe,
  History,
  Info,
  Lock,
  Settings,
  Share2,
  ShieldCheck,
  TriangleAlert,
  UserCheck,
  Zap,
} from 'lucide-react';
import type { Policy } from './policy.ts';
import { savePdf } from './savePdf.ts';

/**
 * Entries of a 'line' or 'record' list are read as one run of text, so only the first has a
 * capital: 'Country', 'region' and 'city' read as "Country, region, city". If another entry
 * becomes the first, the capital must move with it. `boxed` works on a nested group but not on a
 * section, because PolicySection omits it, and `columns` takes exactly two groups. Notes on what
 * is not available yet are fixed text, so they need an edit when a feature changes. The last
 * section but one tells readers that the date shows the latest revision, so change the subtitle
 * together with the text.
 */
export const PRIVACY: Policy = {
  badge: 'Legal & Privacy',
  title: 'PRIVACY POLICY',
  subtitle: 'Last Updated: July 6, 2026',
  introduction: 'Welcome to Kelumi. Your privacy matters to us.',
  scope:
    'This policy explains how Kelumi collects, uses, stores, protects, shares and processes personal information across its website, progressive web app, mobile applications and other services (together, "the Platform"). By using Kelumi, you confirm that you have read and understood it.',
  legal: true,
  sections: [
    {
      title: 'Our Privacy Commitment',
      icon: ShieldCheck,
      blocks: [
        'Four principles guide what we do with your information:',
        {
          items: [
            '**Transparency.** We tell you what we collect and why.',
            '**Restraint.** We collect only what we need.',
            '**Protection.** We safeguard what you entrust to us.',
            '**Control.** You decide what you share.',
          ],
        },
      ],
    },
    {
      title: 'Information We Collect',
      icon: Info,
      blocks: [
        'What we collect depends on how you use Kelumi. Someone who only reads leaves far less behind than a creator with a wallet.',
        {
          title: 'Information you provide',
          blocks: [
            'When you create an account or complete your profile, you may give us your:',
            {
              items: [
                'Full name',
                'display name',
                'username',
                'e-mail address',
                'phone number',
                'profile photo',
                'cover image',
                'biography',
                'country',
                'date of birth',
                'profession',
                'interests',
                'social media links',
                'website links',
              ],
              as: 'record',
            },
            'When you join, we also ask for your gender and your mood. If you look for friends among your contacts, we compare the phone numbers that you choose with those of our accounts and do not save them.',
            { text: 'Some of these are optional. Others are needed for particular features.', as: 'note' },
          ],
        },
        {
          title: 'Content you create',
          blocks: [
            'We store what you publish, send or write in the app:',
            {
              items: [
                'Posts',
                'videos',
                'photos',
                'articles',
                'comments',
                'stories',
                'premium content',
                'messages',
                'prompts given to the AI features',
                'creator profile information',
                'business profile information',
              ],
              as: 'line',
            },
            {
              text: 'A post that you delete disappears from the app, but we may keep a copy so that it can be restored. Comments cannot be deleted yet.',
              as: 'note',
            },
          ],
        },
        {
          title: 'Wallet and payment information',
          blocks: [
            'If you use the wallet or other paid features, we keep records of them:',
            {
              items: [
                'Wallet balances',
                'transaction history',
                'tip history',
                'subscription payments',
                'premium-content purchases',
                'withdrawal requests',
                'bank account information',
                'virtual account details',
                'payment verification information',
              ],
              as: 'line',
            },
            {
              text: 'Outside payment providers may process your payments. We do not store full card numbers, unless payment security standards allow it and protect them.',
              as: 'note',
            },
          ],
        },
        {
          title: 'Device information',
          blocks: [
            'Your phone or browser may tell us its:',
            {
              items: [
                'Device model',
                'operating system',
                'browser type',
                'app version',
                'screen resolution',
                'language settings',
                'device identifiers',
                'time zone',
                'crash reports',
              ],
              as: 'line',
            },
            { text: 'It helps us to find faults, and you to recognise the devices that are signed in to your account.', as: 'note' },
          ],
        },
        {
          title: 'Usage information',
          blocks: [
            'We may record how you use the Platform:',
            {
              items: [
                'Posts viewed',
                'videos watched',
                'comments written',
                'likes',
                'shares',
                'bookmarks',
                'search history',
                'watch history',
                'time spent on content',
                'features used',
                'pages visited',
                'notification interactions',
              ],
              as: 'line',
            },
            { text: 'This is how your feed learns what you enjoy.', as: 'note' },
          ],
        },
        {
          title: 'Location information',
          blocks: [
            'We may know roughly where you are:',
            { items: ['Country', 'region', 'city', 'approximate location from your IP address'], as: 'line' },
            { text: 'We use your precise location only with your permission, where permission is required.', as: 'note' },
          ],
        },
      ],
    },
    {
      title: 'How We Use Information',
      icon: Settings,
      blocks: [
        'We use your information to:',
        {
          items: [
            'Create and run your account',
            'Personalise what you see',
            'Recommend content and creators',
            'Show relevant search results',
            'Process tips, payments and subscriptions',
            'Prevent fraud and abuse',
            'Improve security and accessibility',
            'Train and improve the systems of the Platform',
            'Provide support and send notices about your account',
            'Measure how well the Platform performs',
          ],
        },
        'We do not use it for purposes that have nothing to do with Kelumi.',
      ],
    },
    {
      title: 'Kelumi AI',
      icon: Zap,
      blocks: [
        'When you use a feature of Kelumi AI, it may process the text or content that you give it. The features are:',
        {
          items: [
            'Caption help',
            'comment suggestions',
            'translation',
            'grammar correction',
            'writing help',
            'creator recommendations',
            'fact-check notices',
            'safety warnings',
            'personalised AI support',
          ],
          as: 'line',
        },
        { text: 'Not every feature is available yet. Suggestions do not replace your own judgement.', as: 'note' },
        { text: 'We keep the personal data that is given to AI to a minimum.', as: 'note' },
      ],
    },
    {
      title: 'Cookies and Similar Technologies',
      icon: History,
      blocks: [
        'Cookies and browser storage are small records that the app keeps on your device. We may use them to:',
        {
          items: [
            'Keep you signed in and remember your preferences',
            'Measure performance and traffic, detect fraud and understand how features are used',
            'Improve recommendations',
          ],
        },
        { text: 'You can manage cookies in your browser. If you disable them, some features may stop working.', as: 'note' },
      ],
    },
    {
      title: 'How We Share Information',
      icon: Share2,
      blocks: [
        '**We do not sell your personal information.**',
        'We share it only where it is necessary, and only with:',
        {
          items: [
            'Payment providers, to process your payments',
            'Cloud hosting providers, to store data and deliver the app',
            'Analytics providers, to understand how the app performs',
            'Customer-support providers, to answer your requests',
            'Law enforcement or regulators, where the law requires it',
            'A successor, in a restructuring, merger, acquisition or transfer of assets',
          ],
        },
        { text: 'Each of them should receive no more than the task requires.', as: 'note' },
      ],
    },
    {
      title: 'Public and Private Information',
      icon: Eye,
      blocks: [
        {
          columns: [
            {
              title: 'Public by nature',
              tone: 'accent',
              blocks: [
                'Anyone can see your:',
                {
                  items: [
                    'Display name',
                    'username',
                    'profile picture',
                    'public posts',
                    'public comments',
                    'creator badge status',
                    'public follower counts',
                  ],
                  as: 'record',
                },
              ],
            },
            {
              title: 'Private by nature',
              tone: 'danger',
              blocks: [
                'Hidden unless you share it:',
                {
                  items: [
                    'E-mail address',
                    'phone number',
                    'password',
                    'wallet balances',
                    'payment information',
                    'government identification',
                    'bank account information',
                    'private messages',
                    'two-factor authentication details',
                  ],
                  as: 'record',
                },
              ],
            },
          ],
        },
        { text: 'Whatever else you add to your profile, such as your bio, location and website, is public too.', as: 'note' },
        {
          text: 'A private message can be read by the people in the conversation. Messages are stored on our servers and are not end-to-end encrypted.',
          as: 'note',
        },
      ],
    },
    {
      title: 'Account Security and Data Retention',
      icon: Lock,
      blocks: [
        {
          title: 'Protecting your account',
          blocks: [
            'Security works best when both sides take part. We recommend that you:',
            {
              items: [
                'Choose a strong password that you use nowhere else',
                'Turn on two-factor authentication as soon as it is available to you',
                'Check your login devices from time to time',
                'Keep your recovery details up to date',
                'Log out of devices that you share with others',
              ],
            },
            { text: 'No system can promise absolute protection.', as: 'note' },
          ],
        },
        {
          title: 'How long we keep data',
          blocks: [
            'We keep personal information only as long as we reasonably need it to:',
            {
              items: [
                'Run the service',
                'Meet legal duties',
                'Settle disputes',
                'Enforce our policies',
                'Improve security',
                'Keep financial records',
              ],
            },
            { text: 'After that, we delete it or make it anonymous where practical.', as: 'note' },
          ],
        },
      ],
    },
    {
      title: 'Your Privacy Controls',
      icon: UserCheck,
      blocks: [
        'Kelumi is designed to let you control:',
        {
          items: [
            'Who can message you',
            'Who can comment on your posts',
            'Who can follow you',
            'Who can mention you',
            'Whether your online status is hidden',
            'Whether your likes are hidden (Premium)',
            'Whether the posts that you viewed are hidden (Premium)',
            'Which accounts are blocked',
            'Which notifications you receive',
            'Which devices are logged in',
            'Downloading the data of your account',
            'Deleting your account',
          ],
        },
        {
          text: 'Today you can manage blocked accounts and login devices in the menu. The other controls are not available yet, and the Privacy page in the menu shows what applies until then. Settings may differ by subscription plan or region.',
          as: 'note',
        },
      ],
    },
    {
      title: "Children's Privacy",
      icon: TriangleAlert,
      blocks: [
        'Kelumi is not for people below the minimum age that applicable law sets.',
        'If we learn that such a person has an account, we may remove it together with its data.',
        'Parents and guardians who believe that a child has given us personal information can ask us for help.',
      ],
    },
    {
      title: 'International Processing and Policy Changes',
      icon: Globe,
      blocks: [
        {
          title: 'Where data is processed',
          blocks: [
            'Your information may be processed or stored in other countries than your own. When it is transferred, we use appropriate safeguards to protect it.',
          ],
        },
        {
          title: 'Changes to this policy',
          blocks: [
            'We may update this policy and make reasonable efforts to announce it when we do. The date at the top shows the latest revision.',
          ],
        },
      ],
    },
    {
      title: 'Contact and Commitment',
      icon: CircleQuestionMark,
      blocks: [
        {
          title: 'Questions about privacy',
          tone: 'accent',
          boxed: true,
          blocks: [
            'Reach the Kelumi support team through the Help Centre or other official support channels. The article Contact Support in the Help Centre says which of them are open. We make reasonable efforts to answer in a timely manner.',
          ],
        },
        {
          title: 'Our commitment to you',
          blocks: [
            'Your information belongs to you.',
            'We do not sell it.',
            'We explain what we do with it in words that anyone can follow.',
            { text: 'Your trust is worth more to us than your data.', as: 'accent' },
          ],
        },
      ],
    },
  ],
  button: {
    label: 'Download Privacy Policy Document (PDF)',
    icon: Download,
    onClick: savePdf,
  },
};
