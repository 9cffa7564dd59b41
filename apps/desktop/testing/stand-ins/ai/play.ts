/*
 * Picks the player by account, Claude for all but "codex", and makes its return value the exit
 * code.
 */
import { playClaude } from './play-claude.ts'
import { playCodex } from './play-codex.ts'

const [account, folderArgument = '', ...args] = process.argv.slice(2)
const folder = folderArgument.replace('--stand-in-folder=', '') || undefined

// Setting exitCode, unlike calling process.exit, lets pending output be written before the process
// ends.
process.exitCode = await (account === 'codex' ? playCodex : playClaude)(args, folder)
