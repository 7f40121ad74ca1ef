/*
 * Holds the terms of service as one constant object of text in the Policy shape. Its sections are
 * flat: each has a title, an icon and a list of blocks, mostly plain paragraphs with a list where
 * conditions, prohibitions or reasons are enumerated, and no groups inside. A closing text follows
 * the sections, and the button ends the document with a message instead of a download. Several
 * sections name the other policies in their wording, and nothing links those names to the
 * documents themselves, so renaming a policy means editing the sentences here too.
 */
import {
  Award,
  Ban,
  BookOpen,
  Check,
  CircleDollarSign,
  Copyright,
  CreditCard,
  Globe,
  History,
  Info,
  Landmark,
  Layers,
  Lock,
  MessageSquare,
  ShieldCheck,
  TrendingUp,
  TriangleAlert,
  Tv,
  Upload,
  UserCheck,
  Users,
  Wallet,
  Zap,
} from 'lucide-react';
import { announce } from '#/client/common/settingsPanel.ts';
import type { Policy } from './policy.ts';

/**
 * `numbered` asks for section numbers, but the titles carry none, so a section's place in the
 * array is what counts. 'Fees' is the twelfth entry; a section inserted before it makes it the
 * thirteenth, and everything after it moves as well. Text that refers to a section should
 * therefore use its title, not a number. Titles are written in ordinary case because `legal`
 * already stands for headings in capitals. The subtitle is typed by hand, and 'Changes to These
 * Terms' promises that the date at the top shows the latest version, so both have to change
 * together.
 */
export const TERMS: Policy = {
  badge: 'Legal Agreement',
  title: 'TERMS OF SERVICE',
  subtitle: 'Last Updated: July 2, 2026',
  introduction:
    'Welcome to Kelumi. These Terms of Service ("Terms") govern your access to and use of our website, progressive web app, mobile applications, APIs, software, products and services (together, the "Platform").',
  scope:
    'By creating an account, or by accessing or using the Platform, you accept these Terms. If you do not agree with them, you must not use the Platform.',
  legal: true,
  numbered: true,
  sections: [
    {
      title: 'About Kelumi',
      icon: BookOpen,
      blocks: [
        'Kelumi is a social media and creator-economy platform for individuals, creators, businesses and communities. People come here to publish their work, to talk about it and to support those who make it.',
        'Our mission is to help creators earn a sustainable income in an environment that is safe for everyone.',
      ],
    },
    {
      title: 'Who May Use Kelumi',
      icon: UserCheck,
      blocks: [
        'To use the Platform, you must:',
        {
          items: [
            'Have the legal capacity to enter into a binding contract',
            'Give truthful information when you register',
            'Comply with these Terms, the Community Guidelines, the Privacy Policy, the Copyright Policy and our other policies',
          ],
        },
        'Features that let you earn money may need a check of your identity or age where the law requires it.',
      ],
    },
    {
      title: 'Your Account and Its Security',
      icon: Lock,
      blocks: [
        'Your account is yours to protect. You agree to:',
        {
          items: [
            'Keep your password secret',
            'Give accurate contact details',
            'Update those details when they change',
            'Tell us promptly if you suspect that someone else has had access',
          ],
        },
        'You are responsible for everything that happens through your account.',
      ],
    },
    {
      title: 'Multiple Profiles',
      icon: Users,
      blocks: [
        'Where the feature is supported, you can keep several profiles under one master account:',
        { items: ['Personal', 'Creator', 'Business', 'Brand'], as: 'tiles' },
        'You may not use several accounts for fraud, for manipulation, to return after a ban, or to earn money that you are not entitled to.',
      ],
    },
    {
      title: 'Acceptable Use',
      icon: ShieldCheck,
      blocks: [
        'When you use the Platform, you must not:',
        {
          items: [
            'Break any applicable law',
            'Violate the rights of others',
            'Upload prohibited content',
            'Spread harmful misinformation',
            'Harass, threaten or bully anyone',
            'Create accounts for spam',
            'Manipulate the algorithms that rank content',
            'Circumvent security measures',
            'Use bots or other automation without our permission',
            "Access the Platform's systems without authorisation",
          ],
        },
      ],
    },
    {
      title: 'Community Guidelines',
      icon: Info,
      blocks: [
        'The Community Guidelines describe how we treat one another here. They bind every user and form part of these Terms.',
        {
          text: 'Violations have consequences that grow with their severity: removal of content, reduced visibility, restricted features, loss of earnings, temporary suspension and, in the end, permanent termination of the account.',
          as: 'accent',
        },
      ],
    },
    {
      title: 'Your Content',
      icon: Upload,
      blocks: [
        'What you post remains yours. That applies to videos, photos, articles, comments, artwork, audio, live streams and premium content.',
        'To show your work to others, we need your permission. You grant us a non-exclusive, worldwide, royalty-free licence to host, store, reproduce, distribute, display, process, technically adapt and promote your content in order to run and market the Platform.',
        'The licence ends when you delete the content, except where we have to keep a copy for legal, security, backup or operational reasons.',
      ],
    },
    {
      title: 'Earning on Kelumi',
      icon: Award,
      blocks: [
        'Creators may earn through tips, premium content, creator subscriptions, comment-creator earnings, brand collaborations, advertising programmes and features that we add in the future. Not all of them are open to everyone yet.',
        'We do not guarantee any earnings. What you earn depends on your work and on the people who choose to support it.',
        'We may change the conditions of a programme, or end it.',
      ],
    },
    {
      title: 'Comment Creator Programme',
      icon: MessageSquare,
      blocks: [
        'People who have unlocked the Comment Creator feature may receive tips for comments that others find valuable.',
        'Spam, repetitive comments, fake engagement and low-quality comments written only for money can lead to removal from the programme.',
      ],
    },
    {
      title: 'Kelumi Wallet',
      icon: Wallet,
      blocks: [
        'The Kelumi Wallet is there to hold funds that you add, to send tips, to receive earnings, to buy subscriptions and premium content, and to pay for services of the Platform. The app shows which of these are available to you.',
        'You must have sufficient funds before you pay. Every transaction is subject to verification and to checks against fraud.',
      ],
    },
    {
      title: 'Withdrawals',
      icon: CircleDollarSign,
      blocks: [
        'Once withdrawals are available to you, eligible earnings can be withdrawn after a holding period. It protects everyone against:',
        { items: ['Fraud', 'Chargeback abuse', 'Unauthorised payments', 'Financial crime'], as: 'tiles' },
        'We may delay or refuse a withdrawal if we have a reasonable suspicion of any of these.',
      ],
    },
    {
      title: 'Fees',
      icon: CreditCard,
      blocks: [
        'Platform fees may apply to creator subscriptions, advertising and business services, and as a commission on premium content and tips. Wherever reasonably possible, you see the fee before you complete a transaction.',
        'When we change a fee, the new one applies only to transactions made after the change.',
      ],
    },
    {
      title: 'Taxes',
      icon: Landmark,
      blocks: [
        'You are responsible for declaring and paying the taxes on what you earn.',
        'Where the law requires it, we may ask you for tax information and report your earnings to the authorities.',
      ],
    },
    {
      title: 'Our Intellectual Property',
      icon: Copyright,
      blocks: [
        'The name Kelumi, our logo, marks, software, designs and technology belong to us or to those who license them to us.',
        'You may not use them without our written permission.',
      ],
    },
    {
      title: 'Third-Party Services',
      icon: Globe,
      blocks: [
        'Some features rely on services run by others: payment processors, cloud hosting, analytics, authentication and advertising networks. Each of them has its own terms, which apply when you use it.',
        'We are not responsible for these services.',
      ],
    },
    {
      title: 'Advertising',
      icon: Tv,
      blocks: [
        'Every advert must follow our advertising standards, whether a business or a creator pays for it.',
        'We may reject, suspend, modify or remove an advert.',
      ],
    },
    {
      title: 'Artificial Intelligence',
      icon: Zap,
      blocks: [
        'Kelumi AI is made to assist with content, comments, accessibility and factual context. It can be wrong.',
        'Its suggestions are a convenience. You decide what to publish, and you stay responsible for it.',
      ],
    },
    {
      title: 'Suspension and Termination',
      icon: TriangleAlert,
      blocks: [
        'We may suspend or terminate an account that breaches these Terms. The reasons include:',
        {
          items: ['Fraud', 'Spam', 'Copyright infringement', 'Platform manipulation', 'Serious policy violations', 'Illegal activity'],
          as: 'tiles',
        },
        'If you believe that a decision was wrong, you can appeal through the official appeals process where one is available.',
      ],
    },
    {
      title: 'Availability',
      icon: Layers,
      blocks: [
        'We work to keep Kelumi running, but we cannot promise a service without interruptions or errors.',
        'Maintenance, technical faults, security incidents and events beyond our control may make the Platform, or parts of it, unavailable.',
      ],
    },
    {
      title: 'Changes to the Platform',
      icon: TrendingUp,
      blocks: [
        'Kelumi keeps developing. We may add, change, suspend or withdraw features.',
        'Where it is practical, we announce significant changes beforehand.',
      ],
    },
    {
      title: 'Changes to These Terms',
      icon: History,
      blocks: [
        'We may update these Terms. We make reasonable efforts to announce material changes, and the date at the top always shows the latest version.',
        'If you continue to use the Platform after an update, you accept the new Terms.',
      ],
    },
    {
      title: 'Limitation of Liability',
      icon: Ban,
      blocks: [
        'As far as the law allows, we are not liable for indirect, incidental, consequential, special, punitive or exemplary damages that arise from your use of the Platform.',
        'Nothing in these Terms excludes liability that the law does not allow us to exclude.',
      ],
    },
    {
      title: 'Governing Law',
      icon: Landmark,
      blocks: [
        "These Terms are governed by the law that applies at the operator's principal place of business, unless mandatory consumer protection law where you live requires otherwise.",
      ],
    },
    {
      title: 'Contact',
      icon: MessageSquare,
      blocks: [
        'If you have a question about these Terms, reach us through the Help Centre or through our designated support channels. The article Contact Support in the Help Centre says which of them are open.',
      ],
    },
    {
      title: 'Entire Agreement',
      icon: BookOpen,
      blocks: [
        'These Terms, the Community Guidelines, the Privacy Policy, the Copyright Policy and any policy that they incorporate by reference are the whole agreement between you and us.',
        'If a clause turns out to be invalid, the rest stays in force.',
      ],
    },
  ],
  closing: {
    title: 'Thank you for being part of Kelumi.',
    blocks: ['Together we are building a creator economy that people can trust, across Africa and beyond.'],
  },
  button: {
    label: 'Acknowledge Legal Terms',
    icon: Check,
    // The arrow function delays the call until the click; calling announce directly here would
    // show the message as soon as the module loads. The handler passes on a text and the kind
    // 'info' and does nothing else, so no acceptance is stored and no later code can rely on one.
    // That matches the scope above, where use of the Platform is what counts as acceptance. If a
    // click should ever record something, the message has to change with it, because it tells the
    // user that no confirmation is recorded.
    onClick: () => announce('These terms apply whenever you use Kelumi. No confirmation is recorded.', 'info'),
  },
};
