import { CLAUDE_HINT, claudeIsSignedOut } from './claude-cli.ts'
import { CODEX_HINT, codexIsSignedOut } from './codex-cli.ts'

/** The AI Account whose sign-in the words of a stop miss. */
export function aiAccountSignedOutIn(words: string): 'claude' | 'codex' | undefined {
  if (words.includes(CLAUDE_HINT)) return 'claude'
  if (words.includes(CODEX_HINT)) return 'codex'
  if (/\bclaude\b/i.test(words) && claudeIsSignedOut(words)) return 'claude'
  return /\bcodex\b/i.test(words) && codexIsSignedOut(words) ? 'codex' : undefined
}
