// Plays Claude Code or Codex: program.ts ACCOUNT --stand-in-folder=FOLDER, then the real tool's arguments.
import { enableCompileCache } from 'node:module'
import { join } from 'node:path'

enableCompileCache(join(import.meta.dirname, '../../../dist/compiled'))
await import('./play.ts')
