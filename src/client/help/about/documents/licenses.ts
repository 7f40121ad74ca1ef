/**
 * Produces the list of open-source credits by joining hand-written licence details with the
 * version ranges from the manifest. The details are typed without a version, and the exported list
 * adds it when the module loads, by looking up the first package name of each credit among the
 * dependencies. Updating a package therefore needs no edit here, while adding or removing one
 * does. A name that the dependencies do not contain gets an empty version instead of an error, and
 * the test beside this module catches that difference.
 */
interface Credit {
  /** As in package.json. Packages of one project are joined with " & ". */
  name: string;
  /**
   * Free text for the reader, not a normalised identifier: most entries spell the name out, as in
   * "MIT License", while the font uses the short form "OFL-1.1". Code should not compare these
   * values to group licences.
   */
  license: string;
  /**
   * Either the project's own site or its repository, so it cannot be relied on to lead to the
   * licence text.
   */
  url: string;
  /**
   * Says what the package does for the app. Where a package includes work from another project, as
   * the icons do with Feather, that is mentioned here too.
   */
  desc: string;
  copyright: string;
}

/**
 * Keeps the version apart from the written details, so an entry in CREDITS cannot state one by
 * hand: the compiler rejects the extra field.
 */
export interface OpenSourceLicense extends Credit {
  /** The version range that package.json declares. */
  version: string;
}

// TypeScript has no named imports from JSON, and a default import would put the whole manifest into the bundle.
const dependencies = import.meta.glob<Record<string, string>>('/package.json', { eager: true, import: 'dependencies' });

/**
 * Each name must equal its key under "dependencies" exactly, scope included, or the lookup finds
 * nothing and the version becomes an empty string. For "react & react-dom" the split gives "react"
 * first, and that package's range stands for both, so join packages only if their declared ranges
 * are identical. The separator needs its spaces, since both the lookup and the test split on " &
 * ". A package listed only under another manifest key, such as development dependencies, would
 * also get no version. The order here is the order of the exported list; the test ignores it.
 */
const CREDITS: Credit[] = [
  {
    name: 'react & react-dom',
    license: 'MIT License',
    url: 'https://react.dev',
    desc: 'Builds the interface from components and keeps it in step with the data.',
    copyright: 'Copyright (c) Meta Platforms, Inc. and affiliates.',
  },
  {
    name: 'tailwindcss',
    license: 'MIT License',
    url: 'https://tailwindcss.com',
    desc: 'Provides the utility classes that style every screen.',
    copyright: 'Copyright (c) Tailwind Labs, Inc.',
  },
  {
    name: '@base-ui/react',
    license: 'MIT License',
    url: 'https://base-ui.com',
    desc: 'Makes dialogs, menus and tabs accessible. Includes Floating UI, which positions them.',
    copyright: 'Copyright (c) 2019 Material-UI SAS. Floating UI: Copyright (c) 2021-present Floating UI contributors',
  },
  {
    name: 'lucide-react',
    license: 'ISC License',
    url: 'https://lucide.dev',
    desc: 'The icons. Some of them come from the Feather project, under the MIT License.',
    copyright: 'Copyright (c) 2026 Lucide Icons and Contributors. Feather: Copyright (c) 2013-present Cole Bemis',
  },
  {
    name: '@fontsource-variable/plus-jakarta-sans',
    license: 'OFL-1.1',
    url: 'https://fontsource.org/fonts/plus-jakarta-sans',
    desc: 'The typeface of the app.',
    copyright: 'Copyright (c) 2020 The Plus Jakarta Sans Project Authors',
  },
  {
    name: 'zustand',
    license: 'MIT License',
    url: 'https://github.com/pmndrs/zustand',
    desc: 'Holds the state that several screens share.',
    copyright: 'Copyright (c) 2019 Paul Henschel',
  },
  {
    name: 'three',
    license: 'MIT License',
    url: 'https://threejs.org',
    desc: 'Renders the worlds of the 3D games.',
    copyright: 'Copyright (c) 2010-2026 three.js authors',
  },
  {
    name: 'react-error-boundary',
    license: 'MIT License',
    url: 'https://github.com/bvaughn/react-error-boundary',
    desc: 'Keeps a part of the screen that fails from taking the others down.',
    copyright: 'Copyright (c) 2020 Brian Vaughn',
  },
  {
    name: 'idb-keyval',
    license: 'Apache License 2.0',
    url: 'https://github.com/jakearchibald/idb-keyval',
    desc: 'Stores profile pictures in the browser.',
    copyright: 'Copyright 2016, Jake Archibald',
  },
  {
    name: 'lottie-web',
    license: 'MIT License',
    url: 'https://github.com/airbnb/lottie-web',
    desc: 'Plays the vector animations of the subscription previews.',
    copyright: 'Copyright (c) 2015 Bodymovin',
  },
  {
    name: 'canvas-confetti',
    license: 'ISC License',
    url: 'https://github.com/catdad/canvas-confetti',
    desc: 'Throws the confetti when there is something to celebrate.',
    copyright: 'Copyright (c) 2020, Kiril Vatev',
  },
  {
    name: 'emojilib',
    license: 'MIT License',
    url: 'https://github.com/muan/emojilib',
    desc: 'Finds emojis by what they show.',
    copyright: 'Copyright (c) 2014 Mu-An Chiou',
  },
  {
    name: '@capacitor/core',
    license: 'MIT License',
    url: 'https://capacitorjs.com',
    desc: 'Connects the mobile app to the features of the phone.',
    copyright: 'Copyright (c) 2017-present Drifty Co.',
  },
  {
    name: '@simplewebauthn/browser',
    license: 'MIT License',
    url: 'https://simplewebauthn.dev',
    desc: 'Lets you sign in with a passkey.',
    copyright: 'Copyright (c) 2020 Matthew Miller',
  },
  {
    name: '@simplewebauthn/server',
    license: 'MIT License',
    url: 'https://simplewebauthn.dev',
    desc: 'Verifies passkeys on the server.',
    copyright: 'Copyright (c) 2020 Matthew Miller',
  },
  {
    name: '@remix-run/multipart-parser',
    license: 'MIT License',
    url: 'https://remix.run',
    desc: 'Reads uploads on the server while they arrive.',
    copyright: 'Copyright (c) 2025 Shopify Inc.',
  },
  {
    name: 'express',
    license: 'MIT License',
    url: 'https://expressjs.com',
    desc: 'Receives the requests to the standalone server.',
    copyright: 'Copyright (c) 2009-2014 TJ Holowaychuk, 2013-2014 Roman Shtylman, 2014-2015 Douglas Christopher Wilson',
  },
  {
    name: 'compression',
    license: 'MIT License',
    url: 'https://github.com/expressjs/compression',
    desc: 'Compresses responses, which saves mobile data.',
    copyright: 'Copyright (c) 2014 Jonathan Ong, 2014-2015 Douglas Christopher Wilson',
  },
  {
    name: 'helmet',
    license: 'MIT License',
    url: 'https://helmet.js.org',
    desc: 'Sets the headers that protect the app in the browser.',
    copyright: 'Copyright (c) 2012-2026 Evan Hahn, Adam Baldwin',
  },
  {
    name: 'jose',
    license: 'MIT License',
    url: 'https://github.com/panva/jose',
    desc: 'Signs and verifies the tokens that keep you signed in.',
    copyright: 'Copyright (c) 2018 Filip Skokan',
  },
  {
    name: 'nodemailer',
    license: 'MIT-0 License',
    url: 'https://nodemailer.com',
    desc: 'Sends the e-mails with your one-time codes.',
    copyright: 'Copyright (c) 2011-2023 Andris Reinman',
  },
  {
    name: 'ws',
    license: 'MIT License',
    url: 'https://github.com/websockets/ws',
    desc: 'Delivers messages the moment they are sent.',
    copyright: 'Copyright (c) 2011 Einar Otto Stangvik, 2013 Arnout Kazemier and contributors, 2016 Luigi Pinca and contributors',
  },
  {
    name: 'vite',
    license: 'MIT License',
    url: 'https://vite.dev',
    desc: 'Builds the app and serves it during development.',
    copyright: 'Copyright (c) 2019-present, VoidZero Inc. and Vite contributors',
  },
];

/** The packages that the client and the standalone server are built with. */
export const OPEN_SOURCE_LICENSES: OpenSourceLicense[] = CREDITS.map((credit) => ({
  ...credit,
  version: dependencies['/package.json']?.[credit.name.split(' & ')[0] ?? ''] ?? '',
}));
