import { createHash, randomBytes, scrypt, timingSafeEqual } from 'node:crypto'

const COST = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 1024 * 1024 }
const KEY_BYTES = 32

/**
 * Node has four threads for this, and reads and writes files with the same ones. Whoever chooses a password waits for
 * others who do, and never keeps anybody from signing in.
 */
const computing = createLanes(2)
const choosing = createLanes(1)

/** A secret that goes out once: 43 letters, digits, "_" and "-". */
export function newToken(): string {
  return randomBytes(32).toString('base64url')
}

/** What is kept of a token. Tokens are random and long, so a quick hash is enough for them. */
export function hashToken(token: string): string {
  return createHash('sha256').update(token).digest('base64url')
}

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  const key = await choosing(() => passwordKey(password, salt))
  return `${salt.toString('base64url')}.${key.toString('base64url')}`
}

/** Takes as long without a person as with one, so that the time does not tell who is here. */
export async function passwordMatches(password: string, hash: string | undefined): Promise<boolean> {
  const [salt = '', kept = ''] = (hash ?? '').split('.')
  const key = await passwordKey(password, Buffer.from(salt, 'base64url'))
  const keptKey = Buffer.from(kept, 'base64url')
  return keptKey.length === key.length && timingSafeEqual(keptKey, key)
}

function passwordKey(password: string, salt: Buffer): Promise<Buffer> {
  const compute = () =>
    new Promise<Buffer>((resolve, reject) => {
      scrypt(password.normalize('NFC'), salt, KEY_BYTES, COST, (error, key) =>
        error ? reject(error) : resolve(key),
      )
    })
  return computing(compute)
}

/** Does so many things at once, and the others in their order. */
function createLanes(count: number): <Result>(work: () => Promise<Result>) => Promise<Result> {
  const waiting: (() => void)[] = []
  let free = count
  return async work => {
    if (free > 0) free--
    else await new Promise<void>(resolve => waiting.push(resolve))
    try {
      return await work()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else free++
    }
  }
}
