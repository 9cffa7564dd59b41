import { asSentence, type Sentence, sentence, type Wording } from '@vellora/records/core/sentence.ts'
import { WordedError } from '../base/worded-error.ts'
import { THIS_COMPUTER } from './online-address.ts'

/** Where plain http is taken: nowhere, on this computer, or from the one origin that is named. */
export type Loopback = boolean | string

/** Reads an address that another service gave us, and throws for one that is not safe to use. */
export function secureAddress(
  { name }: { readonly name: string | Sentence },
  what: Wording,
  address: unknown,
  loopback: Loopback = true,
): URL {
  const url = URL.parse(String(address))
  if (!url)
    throw new WordedError(sentence("{name}'s {what} is not an address.", { name, what: asSentence(what) }))
  const { protocol, origin, hostname } = url
  const isLocal = typeof loopback === 'string' ? origin === loopback : loopback && isThisComputer(hostname)
  if (protocol === 'https:' || (protocol === 'http:' && isLocal)) return url
  const shown = origin === 'null' ? protocol : origin
  throw new WordedError(
    sentence("{name}'s {what} is not an https address ({shown}), and Vellora does not use plain http.", {
      name,
      what: asSentence(what),
      shown,
    }),
  )
}

export function withoutTrailingSlash(text: string): string {
  return text.replace(/\/+$/, '')
}

function isThisComputer(hostname: string): boolean {
  return THIS_COMPUTER.includes(hostname)
}
