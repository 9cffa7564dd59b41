// Plays Claude Code or Codex: program.ts ACCOUNT --stand-in-folder=FOLDER, then the real tool's arguments.
import { enableCompileCache } from 'node:module'
import { join } from 'node:path'

// A run of the tests starts this hundreds of times, and most of each start would go into compiling the answers.
enableCompileCache(join(import.meta.dirname, '../../../dist/compiled'))
const { playClaude } = await import('./play-claude.ts')
const { playCodex } = await import('./play-codex.ts')

const [account, folderArgument = '', ...args] = process.argv.slice(2)
const folder = folderArgument.replace('--stand-in-folder=', '') || undefined

process.exitCode = await (account === 'codex' ? playCodex : playClaude)(args, folder)
