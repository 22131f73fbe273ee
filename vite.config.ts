import { execSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import react from '@vitejs/plugin-react'
import { loadEnv, type Plugin } from 'vite'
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

/** The texts that the licences of what's shipped ask to hand on. */
const LICENCES = 'licences.md'

/** This package's text has a name that the build doesn't look for. */
const barcodeLicence: Plugin = {
  name: 'barcode-licence',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      const list = bundle[LICENCES]
      const text = () => readFileSync('node_modules/jsbarcode/MIT-LICENSE.txt', 'utf8')
      if (list?.type === 'asset') {
        list.source = String(list.source).replace(/^## jsbarcode .*/m, title => `${title}\n\n${text()}`)
      }
    },
  },
}

/** On a slow network each question costs more than its answer: the page asks for all that it needs at once. */
const preload: Plugin = {
  name: 'preload',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(_, { bundle = {} }) {
      const first = Object.values(bundle).find(({ name }) => name === 'first')
      if (first?.type !== 'chunk') return this.error("What the first page needs isn't built any more")
      const styles = [...(first.viteMetadata?.importedCss ?? [])]
      return [
        { rel: 'modulepreload', href: `./${first.fileName}` },
        ...styles.map(file => ({ rel: 'preload', as: 'style', href: `./${file}` })),
      ].map(attrs => ({ tag: 'link', attrs: { ...attrs, crossorigin: true }, injectTo: 'head' }))
    },
  },
}

/** The phone shell puts its file beside the page when the phone app is put together. */
const shellScript: Plugin = {
  name: 'shell-script',
  apply: (_, { mode }) => loadEnv(mode, '.').VITE_SHELL === 'true',
  transformIndexHtml: () => [{ tag: 'script', attrs: { src: 'cordova.js' }, injectTo: 'head' }],
}

export default defineConfig({
  plugins: [react(), barcodeLicence, preload, shellScript],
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
    license: { fileName: LICENCES },
    // In kB, for the start code: packed it's then just under 250 kB.
    chunkSizeWarningLimit: 760,
    rolldownOptions: {
      output: {
        codeSplitting: {
          // On a slow network it's the number of files that costs. What the first pages need comes in one, with all
          // that belongs to it, then what the day's pages share.
          groups: [
            { name: 'start', tags: ['$initial'], priority: 1 },
            { name: 'first', test: /src.(app.screen|login.pages.(Settings|Login)Page|.+simulatedPhone)\.ts/ },
            { name: 'pages', minShareCount: 2 },
          ],
        },
      },
      // What these make and nobody reads is left out. That goes by name alone, in libraries too, and for
      // `name.anything()` as well: only names that nothing else has.
      treeshake: { manualPureFunctions: ['createSelector', 'deriveEach', 'createAnswers'] },
    },
  },
  worker: { format: 'es' },
  test: {
    // On a busy machine. What a test waits for says itself when it doesn't come.
    testTimeout: 20_000,
    include: ['src/**/*.test.{ts,tsx}', 'simulator/**/*.test.ts', 'test/**/*.test.ts'],
  },
})
