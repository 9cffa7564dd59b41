import { resolve } from 'node:path'
import about from '../../package.json' with { type: 'json' }
import { chromiumRuntime } from '../runtime/chromium-runtime.ts'
import { startVellora } from './start.ts'

await startVellora(
  chromiumRuntime({
    name: 'Vellora',
    version: about.version,
    // No installer makes copies yet.
    isPackaged: false,
    folder: resolve(import.meta.dirname, '../..'),
  }),
)
