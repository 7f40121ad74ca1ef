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
        // Index files only re-export. Without this the first screen would load everything that any screen imports from them.
        moduleSideEffects: [{ test: /\/src\/(client|services)\/.+\/index\.ts$/, sideEffects: false }],
      },
    },
  },
});
