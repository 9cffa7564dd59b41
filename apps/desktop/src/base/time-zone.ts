import { spawn } from 'node:child_process'

const ASK_WINDOWS_EVERY_MS = 5 * 60_000
const SAY_ZONE = 'process.send(Intl.DateTimeFormat().resolvedOptions().timeZone)'

let askedAt = performance.now()

/** This Computer's time zone, by its IANA name. */
export function localTimeZone(): string {
  followTimeZone()
  return Intl.DateTimeFormat().resolvedOptions().timeZone
}

/** Node.js keeps the zone that it started with until TZ is touched. A TZ that the person has set stays. */
export function followTimeZone(): void {
  if (process.env.TZ !== undefined) return
  if (process.platform === 'win32') followWindows()
  else delete process.env.TZ
}

/** There Node.js looks for the zone only when it starts, so now and then another one is asked. */
function followWindows(): void {
  if (performance.now() - askedAt < ASK_WINDOWS_EVERY_MS) return
  askedAt = performance.now()
  spawn(process.execPath, ['-e', SAY_ZONE], {
    stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    windowsHide: true,
  })
    .on('error', () => {})
    .on('message', zone => {
      process.env.TZ = String(zone)
      // Node.js stays in that zone, and the programs that we start find their own.
      delete process.env.TZ
    })
}
