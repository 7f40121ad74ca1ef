export { StatusStoriesBar } from './StatusStoriesBar.tsx';
