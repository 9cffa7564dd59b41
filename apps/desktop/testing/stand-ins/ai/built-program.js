// As program.ts, from the last build. A run of the tests starts it hundreds of times, and loading the answers module by
// module takes three times as long.
import { enableCompileCache } from 'node:module'
import { join } from 'node:path'

enableCompileCache(join(import.meta.dirname, '../../../dist/compiled'))
await import('../../../dist/stand-ins/play.js')
