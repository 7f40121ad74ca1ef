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
      treeshake: {
        // An area's entry file only passes names on. Without this the first screen would load whatever any screen takes from it.
        moduleSideEffects: [{ test: /\/src\/client\/.+\/index\.ts$/, sideEffects: false }],
      },
    },
  },
});
