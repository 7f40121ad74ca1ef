// The mascot images as data URLs, a fallback for when the files fail to load.
export { default as MASCOT_LIKE_PICTURE } from '../../../public/like_button_mascot_optimized.jpg?inline';
export { default as MASCOT_PICTURE_A } from '../../../public/military_reel_mascot_optimized.jpg?inline';
export { default as MASCOT_PICTURE_B } from '../../../public/science_reel_mascot_optimized.jpg?inline';
