/** Bundles the main process: loading its thousand modules one by one took longer than the browser takes to start. */
import { dirname, isAbsolute, join, relative } from 'node:path'
import type { InlineConfig, Plugin } from 'vite'

const folder = import.meta.dirname

/** Where the bundle runs from; `entry.js` names it too. */
const RUNS_FROM = join(folder, 'dist/main')

export function mainProcessBundle(outDir: string): InlineConfig {
  return {
    configFile: false,
    root: folder,
    logLevel: 'error',
    plugins: [keepSourcePlaces()],
    ssr: { noExternal: /^@vellora\// },
    build: {
      ssr: join(folder, 'src/main/main.ts'),
      outDir,
      target: 'esnext',
      reportCompressedSize: false,
      rolldownOptions: {
        external: name => !name.startsWith('.') && !name.startsWith('@vellora/') && !isAbsolute(name),
        output: { entryFileNames: 'main.js', chunkFileNames: '[name]-[hash].js' },
      },
    },
  }
}

/** A module that looks for files beside itself finds those beside its source. */
function keepSourcePlaces(): Plugin {
  const from = (path: string) => JSON.stringify(relative(RUNS_FROM, path).replaceAll('\\', '/'))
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
