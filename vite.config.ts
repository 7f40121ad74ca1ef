import babel from '@rolldown/plugin-babel';
import tailwindcss from '@tailwindcss/vite';
import react, { reactCompilerPreset } from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

export default defineConfig({
  plugins: [react(), babel({ presets: [reactCompilerPreset()] }), tailwindcss()],
  build: {
    manifest: true,
    target: 'es2022',
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            // Keeps the entry's modules out of the group below. Not recursive, or it would pull in everything that index files
            // re-export.
            { name: 'shell', tags: ['$initial'], includeDependenciesRecursively: false },
            // Every start loads the feed card. Without this, each module that it shares with another screen would become a
            // tiny chunk of its own, which costs a request and compresses badly.
            { name: 'FeedCard', test: /\/src\/client\/feed\/FeedCard\.tsx$/ },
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
