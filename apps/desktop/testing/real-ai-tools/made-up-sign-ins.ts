/*
 * Writes the files in which Claude Code and Codex keep their sign-ins, valid for one more day.
 */
import { join } from 'node:path'
import { jsonFile } from '../../src/files/json-file.ts'

/** Signs both tools in to a subscription that does not exist, in a home folder that is not the machine's. */
export async function writeMadeUpSignIns(home: string): Promise<void> {
  // A day is 86,400,000 ms.
  const tomorrow = Date.now() + 86_400_000
  await jsonFile(join(home, '.claude', '.credentials.json')).write({
    claudeAiOauth: {
      accessToken: 'made-up',
      refreshToken: 'made-up',
      expiresAt: tomorrow,
      scopes: ['user:inference', 'user:profile'],
      subscriptionType: 'pro',
    },
  })
  // A JWT counts its expiry in seconds, while the file above takes milliseconds.
  const token = unsignedJwt({
    exp: Math.round(tomorrow / 1000),
    'https://api.openai.com/auth': { chatgpt_plan_type: 'plus', chatgpt_account_id: 'made-up' },
  })
  await jsonFile(join(home, '.codex', 'auth.json')).write({
    last_refresh: new Date().toISOString(),
    tokens: { id_token: token, access_token: token, refresh_token: 'made-up', account_id: 'made-up' },
  })
}

/**
 * Joins header, claims and an encoded `{}` with dots, which gives the three parts of a JWT without
 * a real signature.
 */
function unsignedJwt(claims: object): string {
  const parts = [{ alg: 'none' }, claims, {}]
  return parts.map(part => Buffer.from(JSON.stringify(part)).toString('base64url')).join('.')
}
