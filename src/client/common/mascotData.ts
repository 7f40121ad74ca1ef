// The mascot's pictures inside the script, for screens that could not load the files.
export { default as MASCOT_LIKE_PICTURE } from '../../../public/like_button_mascot_optimized.jpg?inline';
export { default as MASCOT_PICTURE_A } from '../../../public/military_reel_mascot_optimized.jpg?inline';
export { default as MASCOT_PICTURE_B } from '../../../public/science_reel_mascot_optimized.jpg?inline';
