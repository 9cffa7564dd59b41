export const CODEX_HINT = 'Sign in to Codex again'

const SIGNED_OUT = /not (?:logged|signed) in|run .?codex login|sign in again|401 unauthorized/i

export function codexIsSignedOut(words: string): boolean {
  return SIGNED_OUT.test(words)
}
