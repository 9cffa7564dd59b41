export const CLAUDE_HINT = 'Sign in to Claude Code again'

const SIGNED_OUT =
  /not logged in|please run \/login|login expired|invalid api key|oauth token (?:has )?expired|oauth session (?:has )?expired|failed to authenticate|authentication_error/i

export function claudeIsSignedOut(words: string): boolean {
  return SIGNED_OUT.test(words)
}
