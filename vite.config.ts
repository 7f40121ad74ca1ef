import babel from '@rolldown/plugin-babel';
import tailwindcss from '@tailwindcss/vite';
import react, { reactCompilerPreset } from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';

/** Moves the style sheet behind the initial loader: in the head, it would keep the screen black until it has loaded. */
const paintLoaderFirst: Plugin = {
  name: 'paint-loader-first',
  transformIndexHtml: {
    order: 'post',
    handler(html) {
      const [link = ''] = /\s*<link rel="stylesheet"[^>]*>/.exec(html) ?? [];
      return html.replace(link, '').replace('</body>', `${link}\n  </body>`);
    },
  },
};

export default defineConfig({
  plugins: [react(), babel({ presets: [reactCompilerPreset()] }), tailwindcss(), paintLoaderFirst],
  build: {
    manifest: true,
    // In kB. The games' 3D library is the largest chunk.
    chunkSizeWarningLimit: 600,
    target: 'es2022',
    // A browser without `modulepreload` still loads every chunk, only one round trip later.
    modulePreload: { polyfill: false },
    rolldownOptions: {
      // Otherwise each build advises on how long the plugins took.
      checks: { bundlerTimings: false },
      output: {
        codeSplitting: {
          groups: [
            // Keeps the entry's modules out of the group below. Not recursive, or it would pull in everything that index files
            // re-export.
            { name: 'shell', tags: ['$initial'], includeDependenciesRecursively: false },
            // Every start loads these. Without a group, each module that they share with another screen would become a tiny
            // chunk of its own, which costs a request and compresses badly.
            { name: 'FeedCard', test: /\/src\/client\/feed\/FeedCard\.tsx$/ },
            { name: 'FeedVideoPlayer', test: /\/src\/client\/feed\/video\/FeedVideoPlayer\.tsx$/ },
            { name: 'HomeReelCard', test: /\/src\/client\/feed\/HomeReelCard\.tsx$/ },
            // Likewise for the icons that several later screens share. The entry also lists the name of every such chunk.
            { name: 'icons', test: /\/node_modules\/lucide-react\//, minShareCount: 2 },
            // Likewise for the small modules that pick media and prepare them for an upload.
            {
              name: 'media',
              test: /\/(canOpenPicture|encodePicture|mediaDuration|mediaTypes|photoOptimizer|pickFiles|useObjectUrl)\.ts$/,
              minShareCount: 2,
            },
          ],
        },
      },
      treeshake: {
        // Index files only re-export. Without this, the first screen would load everything that any screen imports from them.
        moduleSideEffects: [{ test: /\/src\/(client|services)\/.+\/index\.ts$/, sideEffects: false }],
      },
    },
  },
});
