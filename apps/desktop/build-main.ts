/** Bundles what runs in Node: loading a thousand modules one by one took longer than the browser takes to start. */
import { dirname, isAbsolute, join, relative } from 'node:path'
import type { InlineConfig, Plugin } from 'vite'

const folder = import.meta.dirname

/**
 * Our own modules, the helpers that the bundler puts into them, and the D-Bus library with all it needs: the window
 * waits for its many files.
 */
const BUNDLED = /^(\.|@vellora\/|@oxc-project\/runtime\/|@jellybrick\/dbus-next$)/

/** `src/main/entry.js` names the folder that it runs from too. */
export function mainProcessBundle(outDir: string): InlineConfig {
  return nodeBundle([join(folder, 'src/main/main.ts')], outDir, join(folder, 'dist/main'))
}

/** `worker-entry.js` names the folder that it runs from too. */
export function makingProcessBundle(outDir: string): InlineConfig {
  return nodeBundle([join(folder, 'src/making/process/worker-main.ts')], outDir, join(folder, 'dist/making'))
}

export function nodeBundle(entries: readonly string[], outDir: string, runsFrom = outDir): InlineConfig {
  return {
    configFile: false,
    root: folder,
    logLevel: 'error',
    plugins: [keepSourcePlaces(runsFrom)],
    ssr: { noExternal: true },
    build: {
      ssr: true,
      outDir,
      target: 'esnext',
      reportCompressedSize: false,
      rolldownOptions: {
        input: [...entries],
        external: (name, importer) =>
          name.startsWith('node:') ||
          !(BUNDLED.test(name) || isAbsolute(name) || importer?.includes('/node_modules/')),
        output: { entryFileNames: '[name].js', chunkFileNames: '[name]-[hash].js' },
      },
    },
  }
}

/** A module that looks for files beside itself finds those beside its source. */
function keepSourcePlaces(runsFrom: string): Plugin {
  const from = (path: string) => JSON.stringify(relative(runsFrom, path).replaceAll('\\', '/'))
  return {
    name: 'keep-source-places',
    transform: (code, file) =>
      code.replace(/import\.meta\.(url|dirname)\b/g, (_, field) =>
        field === 'url'
          ? `new URL(${from(file)}, import.meta.url).href`
          : `process.getBuiltinModule('node:path').join(import.meta.dirname, ${from(dirname(file))})`,
      ),
  }
}
