// Plain JavaScript: to take types out, Node would first load a parser, which the cache spares all other modules.
import { enableCompileCache } from 'node:module'

enableCompileCache()
await import('./main.ts')
