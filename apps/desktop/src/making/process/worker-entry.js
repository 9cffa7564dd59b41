import { enableCompileCache, flushCompileCache } from 'node:module'
import { join } from 'node:path'

// On before the bundle of worker-main.ts is compiled, and not where other accounts could write into it.
enableCompileCache(join(import.meta.dirname, '../../../dist/compiled'))
await import('../../../dist/making/worker-main.js')
// The process is killed when its job ends, so the cache would never be written by itself.
flushCompileCache()
