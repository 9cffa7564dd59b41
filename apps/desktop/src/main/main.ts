import { enableCompileCache } from 'node:module'
import { resolve } from 'node:path'
import about from '../../package.json' with { type: 'json' }

// Before the other modules load: it halves the time that takes.
enableCompileCache()
const [{ chromiumRuntime }, { startVellora }] = await Promise.all([
  import('../runtime/chromium-runtime.ts'),
  import('./start.ts'),
])

await startVellora(
  chromiumRuntime({
    name: 'Vellora',
    version: about.version,
    // No installer makes copies yet.
    isPackaged: false,
    folder: resolve(import.meta.dirname, '../..'),
  }),
)
