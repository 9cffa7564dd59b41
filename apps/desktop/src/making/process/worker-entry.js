// Plain JavaScript, as the main process's entry is: with the cache no types are stripped at a job's start.
import { enableCompileCache, flushCompileCache } from 'node:module'

enableCompileCache()
await import('./worker-main.ts')
// The process is killed when its job ends, so the cache would never be written by itself.
flushCompileCache()
