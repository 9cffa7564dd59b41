// The cache must be on before the bundle of worker-main.ts is compiled.
import { enableCompileCache, flushCompileCache } from 'node:module'

enableCompileCache()
await import('../../../dist/making/worker-main.js')
// The process is killed when its job ends, so the cache would never be written by itself.
flushCompileCache()
