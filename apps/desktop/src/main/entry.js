import { enableCompileCache } from 'node:module'
import { join } from 'node:path'

// On before the bundle of main.ts is compiled. It lies beside the bundle, since who can write into it can run code.
enableCompileCache(join(import.meta.dirname, '../../dist/compiled'))
await import('../../dist/main/main.js')
