import { resolve } from 'node:path'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin } from 'vite'

/** Media that the main process serves, as `servedAddress` and the "vellora-media" scheme name it. */
const MEDIA = 'vellora-media: https://*.media.vellora.localhost'

/** The page loads its own files and the main process's media, and nothing from anywhere else. */
const PAGE_POLICY = [
  "default-src 'none'",
  "script-src 'self'",
  "style-src 'self'",
  "font-src 'self'",
  `img-src 'self' data: blob: ${MEDIA}`,
  `media-src blob: ${MEDIA}`,
  `connect-src ${MEDIA}`,
  `frame-src ${MEDIA}`,
  "base-uri 'none'",
  "form-action 'none'",
].join('; ')

/** The window's page. `build.ts` builds it, with the bridge script beside it. */
export default defineConfig({
  root: resolve(import.meta.dirname, 'src/renderer'),
  plugins: [react(), pagePolicy(), firstLetters(), signedInDocument()],
  logLevel: 'warn',
  build: {
    outDir: resolve(import.meta.dirname, 'dist/renderer'),
    emptyOutDir: true,
    target: 'chrome120',
    // Fonts and pictures stay files: the policy takes none out of the style sheet.
    assetsInlineLimit: 0,
    modulePreload: false,
    reportCompressedSize: false,
    // Large files are meant: the page is read from this computer, not over a network.
    chunkSizeWarningLimit: 4000,
    rolldownOptions: {
      output: {
        // The browser then compiles the whole file on another thread while it loads, and no function at a press.
        postBanner: ({ name }) => (name === 'screens' ? '//# allFunctionsCalledOnLoad' : ''),
        codeSplitting: {
          // Each file is a request to the main process: a hundred small ones took as long as the browser's start.
          groups: [
            { name: 'first', tags: ['$initial'], priority: 3 },
            { name: 'home', test: /frame[\\/]SignedInFrame/, priority: 2 },
            { name: 'screens', test: /src[\\/]renderer/, priority: 1 },
          ],
        },
      },
    },
  },
})

function pagePolicy(): Plugin {
  return {
    name: 'page-policy',
    transformIndexHtml: () => [
      {
        tag: 'meta',
        attrs: { 'http-equiv': 'Content-Security-Policy', content: PAGE_POLICY },
        injectTo: 'head-prepend',
      },
    ],
  }
}

/** The font comes with the page's files, not only when the first text asks for it. */
function firstLetters(): Plugin {
  return {
    name: 'first-letters',
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle = {} }) {
        const font = Object.keys(bundle).find(name => /bricolage-grotesque-latin-opsz.*\.woff2$/.test(name))
        const attrs = { rel: 'preload', as: 'font', type: 'font/woff2', crossorigin: true, href: `/${font}` }
        return font ? [{ tag: 'link', attrs, injectTo: 'head' }] : []
      },
    },
  }
}

/** Where somebody is signed in, the frame's files are loaded beside the first ones. */
function signedInDocument(): Plugin {
  return {
    name: 'signed-in-document',
    enforce: 'post',
    generateBundle(_, bundle) {
      const chunks = Object.values(bundle).filter(file => file.type === 'chunk')
      const frame = chunks.find(({ name }) => name === 'SignedInFrame')
      const page = bundle['index.html']
      // The kit's page is built alone.
      if (!page) return
      if (!frame || page.type !== 'asset') throw new Error('The frame has no file of its own.')
      const links = chunks
        .filter(({ fileName }) => fileName === frame.fileName || frame.imports.includes(fileName))
        .flatMap(({ fileName, viteMetadata }) => [
          `<link rel="modulepreload" crossorigin href="/${fileName}">`,
          ...Array.from(
            viteMetadata?.importedCss ?? [],
            style => `<link rel="stylesheet" crossorigin href="/${style}">`,
          ),
        ])
      const source = String(page.source).replace('</head>', `${links.join('')}</head>`)
      this.emitFile({ type: 'asset', fileName: 'signed-in.html', source })
    },
  }
}
