// Plain JavaScript: stripping types would load Node's parser, which the cache avoids for all other modules.
import { enableCompileCache } from 'node:module'

enableCompileCache()
await import('./main.ts')
