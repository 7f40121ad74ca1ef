import {
  Award,
  Ban,
  BookOpen,
  CircleDot,
  Download,
  Info,
  MessageSquare,
  Phone,
  ShieldCheck,
  TriangleAlert,
  UserCheck,
  Users,
  Zap,
} from 'lucide-react';
import { notAvailable, notify } from '#/services/lib/index.ts';
import type { Policy } from './policy.ts';
import { savePdf } from './savePdf.ts';

export const GUIDELINES: Policy = {
  badge: 'Official Policy',
  title: 'COMMUNITY GUIDELINES',
  subtitle: 'Building a Better Community Together',
  introduction:
    'Kelumi exists to empower African creators, to encourage conversations that mean something, and to let everyone create, discover, support and earn in safety.',
  scope:
    'These guidelines apply to every user, creator, business, advertiser and Comment Creator. By using Kelumi, you agree to follow them.',
  sections: [
    {
      title: 'Our Mission',
      icon: BookOpen,
      blocks: [
        'Everyone deserves a chance to create something of value online. That includes the person behind the camera, and just as much the person whose comment makes others think, laugh or look twice.',
        'We want creativity to be rewarded, and we want nobody to pay for it with their peace of mind. That is why these guidelines protect people from abuse, scams, fraud, harassment and harmful content.',
      ],
    },
    {
      title: 'Our Core Values',
      blocks: [
        'Five principles stand behind every rule on this page.',
        {
          title: 'Creativity',
          icon: Zap,
          boxed: true,
          blocks: ['Bring your own ideas and your own style. Let others inspire you, but do not imitate them.'],
        },
        {
          title: 'Respect',
          icon: Users,
          boxed: true,
          blocks: [
            'Disagreement is welcome here. Disrespect is not. Treat people fairly, whatever their:',
            {
              items: ['Nationality', 'Ethnicity', 'Tribe', 'Religion', 'Gender', 'Age', 'Disability', 'Language', 'Appearance'],
              as: 'tiles',
            },
            { text: 'Challenge the idea. Never attack the person.', as: 'strong' },
          ],
        },
        {
          title: 'Authenticity',
          icon: UserCheck,
          boxed: true,
          blocks: ['Be yourself. Do not pretend to be another person, a brand or an organisation.'],
        },
        {
          title: 'Safety',
          icon: ShieldCheck,
          boxed: true,
          blocks: ["No number of views, likes or comments is worth more than someone's safety."],
        },
        {
          title: 'Opportunity',
          icon: Award,
          boxed: true,
          blocks: [
            'Kelumi is for musicians and teachers, tailors and coders, comedians, students, small businesses and first-time posters. There is room for all of them.',
          ],
        },
      ],
    },
    {
      title: 'Respectful Communication',
      icon: MessageSquare,
      blocks: [
        'Any idea may be questioned, tested and criticised. The person who holds it may not be attacked.',
        {
          columns: [
            {
              title: 'Acceptable Behavior',
              tone: 'success',
              boxed: true,
              blocks: [
                {
                  items: [
                    'Honest, constructive criticism',
                    'Questions asked in good faith',
                    'Debate about ideas',
                    'Humour that humiliates nobody',
                    'Correcting a mistake politely',
                    'Crediting the people you quote',
                  ],
                },
              ],
            },
            {
              title: 'Unacceptable Behavior',
              tone: 'danger',
              boxed: true,
              blocks: [
                {
                  items: [
                    'Insults and name-calling',
                    'Threats of any kind',
                    "Mocking someone's body or background",
                    'Calling on others to attack someone',
                    'Unwanted sexual remarks',
                    'Messages that go on after a clear no',
                  ],
                },
              ],
            },
          ],
        },
        { text: 'Repeated abuse may lead to restrictions on your account.', as: 'note' },
      ],
    },
    {
      title: 'Harassment and Bullying',
      icon: TriangleAlert,
      blocks: [
        'Harassment is behaviour that frightens, humiliates or wears a person down, whether it comes from one account or from many. It includes:',
        {
          items: [
            'Stalking',
            'Doxxing',
            'Threats',
            'Blackmail',
            'Humiliation',
            'Pile-ons',
            'Sexual harassment',
            'Hate campaigns',
            'Repeated insults',
          ],
          as: 'tiles',
        },
        'If it happens to you or to someone else, open the menu of the post, comment, message or account and choose Report. Moderators review the reports.',
      ],
    },
    {
      title: 'Hate Speech',
      icon: ShieldCheck,
      tone: 'danger',
      blocks: [
        'We do not allow attacks on people for who they are. These characteristics are protected:',
        {
          items: ['Race', 'Ethnicity', 'Nationality', 'Tribe', 'Religion', 'Gender', 'Sexual orientation', 'Disability', 'Serious illness'],
          as: 'chips',
        },
        'Slurs, calls for violence, language that denies people their humanity, and celebrating harm done to them are prohibited. Quoting such words may be allowed where the purpose is clear: to educate, to preserve history or to report the news.',
      ],
    },
    {
      title: 'Violence and Dangerous Organizations',
      blocks: [
        'Kelumi must not help anyone to hurt people. We remove:',
        {
          items: [
            'Threats of violence against a person, a group or a place',
            'Praise or support for terrorist and violent criminal organisations',
            'Recruiting or raising money for them',
            'Instructions for weapons and attacks',
            'Posts that celebrate an attack or the people behind it',
          ],
        },
        'News reports and educational discussion about these subjects are allowed.',
      ],
    },
    {
      title: 'Graphic Content',
      blocks: [
        'Scenes with severe injuries, blood or other disturbing details may be removed or placed behind a warning screen, so that nobody meets them unprepared.',
      ],
    },
    {
      title: 'Child Safety',
      blocks: [
        'Anything that exploits or sexualises minors is prohibited, without exception. That covers photos, videos, drawings, generated images, comments and messages.',
        { text: 'Where the law requires it, we may pass credible reports to the authorities.', as: 'strong' },
      ],
    },
    {
      title: 'Suicide and Self-Harm',
      icon: CircleDot,
      tone: 'danger',
      urgent: true,
      blocks: [
        'If you are going through a dark time, you deserve kindness and support. We want this community to offer both.',
        'Content that encourages suicide or self-harm, or that explains how to do it, is removed. Accounts that keep posting it face restriction, suspension or removal.',
        'You are welcome to speak about your own experience, about recovery, and about where others can find help.',
        {
          title: 'If you need help or believe someone is at risk:',
          boxed: true,
          blocks: [
            'Please do not wait, and do not face it alone.',
            {
              items: [
                "Contact your country's suicide prevention hotline or the emergency services. In Nigeria, call 112.",
                'Reach someone you trust, such as a friend, a relative or a religious leader, or a doctor or counsellor.',
                'Report the content or the account to the Kelumi Team: open its menu and choose Report.',
              ],
              as: 'steps',
            },
          ],
        },
        { text: 'Kelumi is not an emergency service and cannot send anyone to you. Please call someone who can.', as: 'note' },
        {
          buttons: [
            {
              label: 'Find Hotline',
              icon: Phone,
              // The arrow function delays the call until the click; writing notify(...) directly
              // would run it while the module loads and store its result as the handler. The
              // handler only passes on a text and the kind "info", and does not itself dial a
              // number. The Nigerian number 112 also stands in the steps list above, so a change
              // to one must be made to the other.
              onClick: () => notify('Call your local emergency number now. In Nigeria, dial 112.', 'info'),
            },
            { label: 'Quick Report Content', onClick: () => notAvailable('send') },
          ],
        },
      ],
    },
    {
      title: 'Misinformation',
      icon: Info,
      blocks: [
        'Everyone gets something wrong now and then. This section is about false claims that can hurt people, and about those who spread them on purpose.',
        {
          title: 'Prohibited Misinformation',
          blocks: [
            {
              items: [
                'False health advice and invented cures',
                'False dates, places or rules for an election',
                'Invented results of an election',
                'False alarms about attacks, disasters or disease',
                'Fake quotations and documents',
                'Edited or generated pictures, voices and videos presented as real',
                'Investment schemes that promise certain profits',
                'False accusations of a crime',
                'Lies that stir up one community against another',
              ],
            },
          ],
        },
        {
          title: 'Deliberate Attempts to Circumvent This Policy',
          blocks: [
            'A false claim stays false when it is wrapped in careful words. Putting **"allegedly"** in front of it changes nothing. These tricks count as violations too:',
            {
              items: [
                'Hedging words such as "some say", used to spread a claim known to be false',
                'Headlines that say what the text does not',
                'Thumbnails that show something that never happened',
                'Satire that nobody can recognise as satire',
                'True facts without the context that changes their meaning',
                'Repeating a claim after it has been disproven',
              ],
            },
          ],
        },
        {
          title: 'Engagement Manipulation Through False Information',
          blocks: [
            'We have zero tolerance for lies told to collect views, followers or tips. That includes:',
            {
              items: [
                'Made-up tragedies and fake appeals for donations',
                'False reports that a well-known person has died',
                'Staged scenes presented as news',
                'Outrage invented to start a fight in the comments',
              ],
            },
            { text: 'Attention won with a lie deserves no reward.', as: 'note' },
          ],
        },
        {
          title: 'AI Fact-Checking & Context',
          blocks: [
            'Where the feature is available, Kelumi AI may add an informational notice, a fact-check label or further context to a public claim. A label helps you to judge for yourself. It is not a verdict on the person who posted.',
          ],
        },
        {
          title: 'Enforcement of Misinformation violations',
          blocks: [
            'Depending on the harm and on how often it happens, we may:',
            {
              items: [
                'Remove the content',
                'Reduce its visibility',
                'Add a warning or fact-check',
                'Restrict earnings',
                'Suspend account features',
                'Suspend or remove the account',
              ],
              as: 'tiles',
            },
          ],
        },
      ],
    },
    {
      title: 'Spam',
      icon: Ban,
      blocks: [
        'Spam buries the work that people came to see. Please keep these away from Kelumi:',
        {
          items: [
            'Posting the same thing again and again',
            'The same comment under many posts',
            'Giveaways that do not exist',
            'Bots that post, like or follow',
            'Unwanted adverts in comments and messages',
            'Links that mislead or harm',
            'Tags of people who have nothing to do with the post',
          ],
        },
        { text: 'Accounts used mainly for spam lose their monetisation privileges or are suspended.', as: 'strong' },
      ],
    },
    {
      title: 'Fake Engagement',
      icon: Users,
      tone: 'danger',
      blocks: [
        'A like means something because a person gave it. Engagement that is bought, traded or automated cheats the creators who earned theirs:',
        {
          items: [
            'Buying followers, likes, views or comments',
            'Engagement pods, where members like each other on demand',
            'Networks that pass the same tips around',
            'Liking, commenting on or tipping your own posts from other accounts',
            'Bots and scripts that act like people',
          ],
        },
        {
          text: 'Attempts to manipulate rankings or earnings lead to penalties, suspension or removal from monetisation programmes.',
          as: 'strong',
        },
      ],
    },
  ],
  button: {
    label: 'Download Guidelines Document (PDF)',
    icon: Download,
    onClick: savePdf,
  },
};
