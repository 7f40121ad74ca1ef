import { MascotSheet } from '#/client/common/MascotSheet.tsx';
import { MASCOT_PICTURE_A, MASCOT_PICTURE_B } from '#/client/common/mascotData.ts';

const BANNERS = {
  Military: {
    pictures: ['/military_reel_mascot.jpg', '/military_reel_mascot_optimized.jpg', '/Military%20reel%20mascot.jpg', MASCOT_PICTURE_A],
    alt: 'Military Reel Mascot',
    heading: 'Welcome to the MILITARY feed commander',
    text: 'In this feed you will see videos related to military ,technology,bravery,scary boom boom things and the life of soldiers.',
    closeLabel: 'Close military feed banner',
    buttonLabel: 'copied sir',
  },
  Science: {
    pictures: ['/science_reel_mascot.jpg', '/science_reel_mascot_optimized.jpg', '/Science%20reel%20mascot.jpg', MASCOT_PICTURE_B],
    alt: 'Science Reel Mascot',
    heading: 'Welcome to the SCIENCE feed scientist',
    text: 'In this feed you will see videos related to science,technology,science education and whatever scary science thing that you like to watch.',
    closeLabel: 'Close science feed banner',
    buttonLabel: 'lets learn',
  },
};

export type BannerCategory = keyof typeof BANNERS;

/** Welcomes the viewer to a category the first time that they choose it. */
export default function CategoryBanner({ category, ...sheet }: { category: BannerCategory; isOpen: boolean; onClose(): void }) {
  return <MascotSheet {...BANNERS[category]} {...sheet} />;
}
