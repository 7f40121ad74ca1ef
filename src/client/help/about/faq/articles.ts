/*
 * Holds the text of the help centre as plain data: categories, their articles, and the paragraphs
 * and lists of each article. The data is built once, when the module loads, and nothing here draws
 * or filters it. HelpCentre.tsx turns it into tiles and rows, and search.ts looks through the
 * questions and texts. Both keep the order in which it is written, so moving an entry here moves
 * it on the screen. The tests in search.test.ts pin the number of articles and lists, and some of
 * the wording.
 */
import { Award, CircleDollarSign, CircleQuestionMark, Gift, MessageSquare, Star, TriangleAlert, Wallet, Zap } from 'lucide-react';
import type { Icon } from '#/client/kit/index.ts';

/**
 * One question with its answer. The entries of `content` are drawn from top to bottom, and
 * paragraphs and lists may alternate: "Creating an Account" has a paragraph, a list, a second
 * paragraph and a second list. Only the first character decides the form, so a paragraph must not
 * begin with "•", and a list needs its own entry instead of a place at the end of a paragraph. The
 * texts are shown as they stand: a link or bold type written as markup would appear as characters.
 */
export interface FaqArticle {
  /**
   * More than a title: it is the React key of the row, the id that marks the open article on a
   * category page, and part of that id in search results. It must therefore be unique among all
   * categories, not just in its own, since a search can list articles from several side by side.
   * Search looks through it as well as through the answer. Changing the wording changes the id
   * with it, and the tests quote "What is a Creator Badge?" and "Need More Help?" literally or in
   * capitals.
   */
  question: string;
  /** Paragraphs. One that starts with "•" is a list with one item per line. */
  content: string[];
}

/**
 * A topic with its tile and its articles. On the start view the three fields become one button:
 * the icon, the name, and the number of articles. A search takes the articles out of their topics
 * and puts them in one flat list, in which the name is all that remains of the topic, as a chip
 * above each question. An article belongs to the category that holds it; it has no field of its
 * own that says so.
 */
export interface FaqCategory {
  /**
   * Both the visible name and the identifier. A tile stores it in `faqCategory`, and the category
   * page finds its entry by comparing the name exactly, so the first of two equal names would win
   * and the second could not be opened. The name is not searched: "Getting Started" finds nothing,
   * although three articles stand under it. A name can still match where an article quotes it, as
   * "Need More Help?" does with "Reporting & Support". That sentence has to change along with the
   * name.
   */
  category: string;
  /**
   * The component itself, not an element made from it: write `Wallet`, not `<Wallet />`. The tile
   * on the start view hands it on to `IconTile`, which is its one use in the help centre. Neither
   * the category page nor the search results show it, so the name has to tell the topics apart
   * without its help.
   */
  icon: Icon;
  /**
   * The order here is the order on the category page, and within this topic also that of the
   * search results. The tile takes its number from the length, so it follows when an article is
   * added or removed. The first test does not follow: it lists the lengths of all categories in
   * order, and an added article also raises the 31 that a search for a blank must find.
   */
  items: FaqArticle[];
}

/**
 * Packs several items into one string, because `content` holds strings only. `list('A', 'B')`
 * gives "• A", a line break and "• B", with no break at the end; HelpCentre splits at the breaks
 * and removes the bullets again. An item must not contain a line break, or it would be drawn as
 * two. The tests accept two to ten items for a list. As a `const`, the function has to stand above
 * FAQ_DATA, which calls it while the module loads; below it, the import would throw.
 */
const list = (...items: string[]): string => items.map((item) => `• ${item}`).join('\n');

/**
 * Nine categories with 31 articles and 19 lists. Their order sets that of the tiles and of the
 * search results, and a test relies on it: the first match for "badge" must be "What is a Creator
 * Badge?", so an article that mentions badges cannot move ahead of it. Several statements occur in
 * more than one place and have to change together. That plans are not on sale yet is said under
 * Creator Badges and again under Comment Creators, and that withdrawals are not open yet stands in
 * two topics as well. The amounts are plain text, not computed: the 90% and 10% of a tip must add
 * up by hand.
 */
export const FAQ_DATA: FaqCategory[] = [
  {
    category: 'Getting Started',
    icon: CircleQuestionMark,
    items: [
      {
        question: 'What is Kelumi?',
        content: [
          'Kelumi is a social app for African creators and the people who love their work. You share posts, short videos and comments, and you discover people worth following.',
          'Appreciation can turn into income here. When a post makes your day, you can thank its creator with a tip in naira, straight from your Kelumi Wallet.',
          'You do not have to be a creator to belong. Many people come to follow their favourites, join the discussion under a post, send messages or play a game.',
          'You can look around without an account. To like, comment, follow, message or tip you need one, and it is free.',
        ],
      },
      {
        question: 'Creating an Account',
        content: [
          'Joining Kelumi is free. When you sign up, we ask for:',
          list(
            'A username',
            'A password of at least 8 characters',
            'Your date of birth, because accounts are for adults aged 18 and above',
            'Your gender',
            'Your name, which others see beside your username',
          ),
          'The rest can wait. You can add these later, or leave them out:',
          list(
            'A profile photo',
            'A bio, your location and a website',
            'An e-mail address, which you need to fund your wallet and to reset a forgotten password',
          ),
        ],
      },
      {
        question: 'Setting Up Your Profile',
        content: [
          'People decide within seconds whether to follow someone. A complete profile helps them, and it has:',
          list(
            'A photo that is easy to recognise at a small size',
            'Your name and username',
            'A bio that says what you make',
            'Your location',
            'A category, such as Musician or 3D Designer',
            'A link to your website',
          ),
          'To change any of them, open your profile and tap Edit profile.',
        ],
      },
    ],
  },
  {
    category: 'Creator Badges',
    icon: Award,
    items: [
      {
        question: 'What is a Creator Badge?',
        content: [
          'Creator Badges are subscription plans. While your plan is active, a badge stands beside your username and a set of creator tools is unlocked, such as analytics and profile colours.',
          'That makes a badge more than a verification mark. Verification tells people that an account is genuine; a Creator Badge gives its owner tools to work with.',
        ],
      },
      {
        question: 'How do I subscribe?',
        content: [
          'Open your profile, tap Menu and choose Kelumi Subscriptions. Pick a plan, compare its prices and confirm the payment. Your badge is active as soon as the payment succeeds.',
          'The plans are not on sale yet. You can already look at them there, which costs nothing.',
        ],
      },
      {
        question: 'Can I upgrade?',
        content: [
          'Yes, at any time. You are charged only the difference between the price of your current plan and that of the new one, and the new tools are there at once.',
        ],
      },
      {
        question: 'Can I downgrade?',
        content: [
          'Yes. The smaller plan takes effect after your current billing cycle, so you keep everything that you have paid for until then.',
        ],
      },
      {
        question: 'Can I cancel?',
        content: ['Yes, you can cancel the renewal at any time. Your badge and its tools stay with you until the subscription expires.'],
      },
    ],
  },
  {
    category: 'Wallet & Payments',
    icon: Wallet,
    items: [
      {
        question: 'What is the Kelumi Wallet?',
        content: [
          'The Kelumi Wallet is your balance in naira inside the app. You use it to:',
          list(
            'Fund your account',
            'Send tips to creators',
            'Receive tips for your own work',
            'Buy subscriptions and premium content, once they are on sale',
            'Track every payment in and out',
            'Withdraw your earnings, once withdrawals are open',
          ),
          'Your wallet PIN protects the money in it. Never share it: nobody at Kelumi will ask you for it.',
        ],
      },
      {
        question: 'How do I fund my wallet?',
        content: [
          'Open your wallet, tap Fund Wallet, enter an amount and choose a payment provider. You then pay on the secure page of that provider. Depending on your bank, it offers:',
          list('A virtual bank account, made for this one payment', 'Your debit card', 'A bank transfer'),
          'The money usually shows in your wallet within minutes. If the app asks for an e-mail address first, add one under Account & Security.',
        ],
      },
      {
        question: 'Why is my payment pending?',
        content: [
          'A pending payment has been started but not confirmed. There are four common causes:',
          list(
            'Your bank has not released the money yet',
            'The payment provider is still checking the payment',
            'The connection broke while you were paying',
            'The payment page was closed before the last step',
          ),
          'Most pending payments complete on their own. To see whether yours has, open your wallet and tap Refresh balance.',
        ],
      },
      {
        question: "Why didn't my payment reflect?",
        content: [
          'If the money has left your bank but is not in your wallet:',
          list(
            'Wait a few minutes, then tap Refresh balance in your wallet',
            'Ask your bank whether the payment went through or was reversed',
            'Keep the receipt with its reference, amount and time',
            'If nothing changes, contact the payment provider with those details',
          ),
          'Never pay a second time before the first payment has been verified, or you may be charged twice.',
        ],
      },
    ],
  },
  {
    category: 'Creator Earnings',
    icon: CircleDollarSign,
    items: [
      {
        question: 'How do creators earn?',
        content: [
          'Creator earnings come from the people who value the work. The ways to earn are:',
          list(
            'Tips on posts, reels and profiles',
            'Tips on comments, for Comment Creators',
            'Premium content',
            'Subscriptions from supporters',
            'Brand collaborations and advertising programmes',
          ),
          'Everyone with an account can receive tips on their posts today. The other ways open step by step, and some of them need eligibility, such as an active plan or a verified identity.',
        ],
      },
      {
        question: 'When can I withdraw?',
        content: [
          'Earnings can be withdrawn after a holding period. It leaves time to catch fraud, and payments that a bank takes back.',
          'Withdrawals are not open yet. Until they are, your earnings stay in your wallet, and you can use them to tip others.',
        ],
      },
      {
        question: 'Is there a withdrawal fee?',
        content: [
          'There may be one. Any fee is shown before you confirm a withdrawal and is never hidden, so you always know how much will reach your bank.',
        ],
      },
    ],
  },
  {
    category: 'Comment Creators',
    icon: MessageSquare,
    items: [
      {
        question: 'What is a Comment Creator?',
        content: [
          'Some people make a post better by what they write under it. They explain, ask the question that everybody had, or make the whole thread laugh.',
          'A Comment Creator is such a person. Readers can thank them with a tip, so a good comment may earn money, just as a good post does.',
        ],
      },
      {
        question: 'How do I become a Comment Creator?',
        content: [
          'First you pass a one-time threshold: send ₦200 in tips to other people. You can do that:',
          list('In one tip of ₦200 or more', 'In several smaller tips that add up to ₦200'),
          'Then you choose a plan, Basic at ₦200 a month or Pro at ₦500 a month. While it is active, all your comments carry a Tip button. Neither plan is on sale yet.',
          'The plan gives you the button, not an income. Earnings are not guaranteed.',
        ],
      },
      {
        question: 'How do Comment Creators earn?',
        content: [
          'All earnings are voluntary tips. They come from:',
          list(
            'Readers who learned something or had a good laugh',
            'The creator of the post, grateful for a lively discussion',
            'Other Comment Creators',
          ),
          'Nobody has to tip, so earnings are not guaranteed.',
        ],
      },
      {
        question: 'What makes a good Comment Creator?',
        content: [
          'The comments that people remember have a few things in common:',
          list(
            'They add something that the post did not say',
            'They are specific, with an example or a source',
            'They ask questions that others want to answer',
            'They disagree without attacking anyone',
            'They sound like a person, not like an advert',
          ),
        ],
      },
      {
        question: 'What comments are unlikely to earn?',
        content: [
          'Readers seldom reward a comment that cost no thought:',
          list(
            '"First!", "Nice" or a row of emojis',
            'The same text under many posts',
            'Requests for tips or followers',
            'Words copied from someone else',
            'Insults and adverts',
          ),
        ],
      },
      {
        question: 'Can I use AI to improve my comments?',
        content: [
          'Yes. You find the AI Comment Assistant in the menu, under Creator Studio. It is made to help you:',
          list('Correct grammar and spelling', 'Shorten a long thought', 'Try another tone', 'Turn a remark into a question'),
          'It is a preview for now and shows sample suggestions. Whatever you post is yours: read it first, because you stay responsible for it.',
        ],
      },
      {
        question: 'Will paying for the Comment Creator Membership move my comments to the top?',
        content: [
          'No. A membership has no influence on the order of comments. Each reader chooses how to sort them, and what counts is:',
          list('How recent a comment is, under Most Recent and Oldest', 'How many likes it has, under Most Liked'),
        ],
      },
      {
        question: 'Can I lose my Comment Creator privileges?',
        content: [
          'Yes. They can be suspended or withdrawn for:',
          list(
            'Spam and repeated comments',
            'Harassment or hate speech',
            'Bought likes, or tips to yourself from a second account',
            'Fraud and unauthorised payments',
            "Passing off other people's words as your own",
          ),
        ],
      },
    ],
  },
  {
    category: 'Tips',
    icon: Gift,
    items: [
      {
        question: 'What are Tips?',
        content: [
          'Tips are voluntary payments to creators and eligible Comment Creators. You choose the amount and can add a short note.',
          'The creator receives 90% of a tip, and Kelumi keeps 10% as a platform fee. You see both amounts before you confirm.',
        ],
      },
      {
        question: 'Can I request a refund for a tip?',
        content: [
          'Generally not. A tip is a gift, and it reaches the wallet of its receiver at once.',
          'There are exceptions for technical errors, duplicate payments and payments that you did not authorise. Keep the reference, amount and date of the tip: support needs them to look into it.',
        ],
      },
    ],
  },
  {
    category: 'Premium Content',
    icon: Star,
    items: [
      {
        question: 'What is Premium Content?',
        content: [
          'Premium content is an exclusive post that a creator sells to supporters, for example:',
          list(
            'A lesson or a full tutorial',
            'A look behind the scenes',
            'A complete song, film or story',
            'Artwork, templates and other digital files',
          ),
          'Creators set their own prices, and you see the price before you buy. Premium posts are not on sale yet.',
        ],
      },
      {
        question: 'Can I download Premium Content?',
        content: [
          'The creator decides. If downloads are allowed, the file is for your own use: sharing or selling it breaks the Copyright Policy. If they are not, you enjoy the post inside Kelumi.',
        ],
      },
    ],
  },
  {
    category: 'AI Features',
    icon: Zap,
    items: [
      {
        question: 'What can Kelumi AI do?',
        content: [
          'Kelumi AI is the set of assistants built into the app. They are made to help you:',
          list(
            'Find a caption for a post',
            'Polish a comment',
            'Correct grammar and spelling',
            'Translate a text',
            'Get ideas for growing your audience',
          ),
          'So far there are three previews with sample answers. You find the AI Creator Coach and the AI Comment Assistant in the menu, under Creator Studio, and the AI Coach under Advertise on Kelumi. Review every suggestion before you publish it.',
        ],
      },
    ],
  },
  {
    category: 'Reporting & Support',
    icon: TriangleAlert,
    items: [
      {
        question: 'Reporting Problems',
        content: [
          'To report a post, a comment, a message or an account, choose Report in its own menu. For a scam or a fault in the app, open Menu and choose Report Problem & Scam. A useful report says:',
          list(
            'What happened, and what you expected instead',
            'When it happened',
            'Which account, post or payment it concerns',
            'Which phone or browser you use',
            'Which version of the app you have; the last line of the menu shows it',
          ),
          'The Report Problem page cannot send your text yet. The Report menus work.',
        ],
      },
      {
        question: 'Contact Support',
        content: [
          'Support can help faster when your request includes:',
          list(
            'Your username',
            'A short description of the problem',
            'The reference, amount and date of a payment, if it is about money',
            'Screenshots, with private details covered',
          ),
          'Leave out your password, your wallet PIN and any one-time code. Support never needs them.',
          'The app cannot send support requests yet, so keep these details at hand.',
        ],
      },
      {
        question: 'Need More Help?',
        content: [
          'Search the Help Center for a single word from your question, or browse Reporting & Support. The rules are in the other tabs of this page, and the Safety Center in the menu explains how to keep your account safe.',
        ],
      },
    ],
  },
];
