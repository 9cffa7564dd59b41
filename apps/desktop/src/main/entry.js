import { enableCompileCache } from 'node:module'
import { join } from 'node:path'

// On before the bundle of main.ts is compiled, and beside it: whoever could write into the cache could run their code.
enableCompileCache(join(import.meta.dirname, '../../dist/main/compiled'))
await import('../../dist/main/main.js')
