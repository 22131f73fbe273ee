import { execSync } from 'node:child_process'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'

const git = (question: string) => {
  try {
    return execSync(`git ${question}`, { stdio: ['ignore', 'pipe', 'ignore'] })
      .toString()
      .trim()
  } catch {
    return ''
  }
}

export default defineConfig({
  plugins: [react()],
  // In the phone shell the app's files lie at no fixed address.
  base: './',
  define: {
    __GIT_BRANCH__: JSON.stringify(git('rev-parse --abbrev-ref HEAD')),
    __GIT_REVISION__: JSON.stringify(git('rev-parse HEAD')),
  },
  build: {
    target: 'es2022',
    // The service worker reads there which files to keep.
    manifest: 'files.json',
    // In kB, for the start code: packed it's then about 250 kB.
    chunkSizeWarningLimit: 800,
    rolldownOptions: {
      // What these make and nobody reads is left out. That goes by name alone, in libraries too, and for
      // `name.anything()` as well: only names that nothing else has.
      treeshake: { manualPureFunctions: ['createSelector', 'deriveEach', 'createAnswers'] },
    },
  },
  worker: { format: 'es' },
  test: {
    include: ['src/**/*.test.{ts,tsx}', 'simulator/**/*.test.ts', 'test/**/*.test.ts'],
  },
})
