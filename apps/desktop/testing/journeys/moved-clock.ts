/** Loaded into Vellora and all that it starts: their clock is ahead by what "clock-ahead" in the home folder says. */
import { readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'

const LOOKS_EVERY_MS = 20

const file = join(homedir(), 'clock-ahead')
const realNow = Date.now
let aheadMs = 0
let lookedAt = -Infinity

Date.now = () => {
  if (performance.now() - lookedAt > LOOKS_EVERY_MS) {
    aheadMs = readAhead()
    lookedAt = performance.now()
  }
  return realNow() + aheadMs
}

globalThis.Date = new Proxy(Date, {
  construct: (date, given, target) =>
    Reflect.construct(date, given.length > 0 ? given : [Date.now()], target),
})

function readAhead(): number {
  try {
    return Number(readFileSync(file, 'utf8')) || aheadMs
  } catch {
    return aheadMs
  }
}
