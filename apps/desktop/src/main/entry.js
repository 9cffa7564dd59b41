// The cache must be on before the bundle of main.ts is compiled.
import { enableCompileCache } from 'node:module'

enableCompileCache()
await import('../../dist/main/main.js')
