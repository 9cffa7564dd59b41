import { readFileSync } from 'node:fs'
import type { Socket } from 'node:net'

/**
 * Which account of this computer holds the other end of a connection from 127.0.0.1; only Linux says. Unlike a header,
 * nobody can make it up.
 */
export function callingAccount({ localPort, remotePort }: Pick<Socket, 'localPort' | 'remotePort'>): string {
  if (process.platform !== 'linux' || localPort === undefined || remotePort === undefined) return ''
  const [ours, theirs] = [localPort, remotePort].map(port => port.toString(16).toUpperCase().padStart(4, '0'))
  for (const line of connections().split('\n')) {
    const [, from, to, , , , , account = ''] = line.trim().split(/\s+/)
    if (from?.endsWith(`:${theirs}`) && to?.endsWith(`:${ours}`)) return account
  }
  return ''
}

function connections(): string {
  try {
    return readFileSync('/proc/net/tcp', 'utf8')
  } catch {
    return ''
  }
}
