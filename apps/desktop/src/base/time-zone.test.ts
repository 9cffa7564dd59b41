/*
 * Tests `localTimeZone` in child processes, since a zone set at the start belongs to a whole
 * process.
 */
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'

const SAY_ZONES = `
  import koffi from 'koffi'
  import { localTimeZone } from './time-zone.ts'
  const atFirst = localTimeZone()
  // Unseen by Node.js, so that it is left in the zone it started with, as after a journey.
  koffi.load(null).func('int unsetenv(str name)')('TZ')
  const stale = new Intl.DateTimeFormat().resolvedOptions().timeZone
  console.log(JSON.stringify([atFirst, stale, localTimeZone(), new Date(0).getHours()]))`

test.skipIf(process.platform === 'win32')(
  "a zone that the person chose holds; without one, the computer's present zone does",
  async () => {
    const zonesWith = async (TZ: string | undefined) => {
      const args = ['--no-warnings', '--input-type=module', '-e', SAY_ZONES]
      // The working directory lets the inline script find `./time-zone.ts`; an undefined `TZ` is
      // left out of the child's environment.
      const options = { cwd: import.meta.dirname, env: { ...process.env, TZ } }
      const { stdout } = await promisify(execFile)(process.execPath, args, options)
      return JSON.parse(stdout)
    }
    const [here, , , hour] = await zonesWith(undefined)
    // Chatham holds while `TZ` is set and lingers once it is unset natively; the next
    // `localTimeZone` call then brings back the computer's zone and hour.
    expect(await zonesWith('Pacific/Chatham')).toEqual(['Pacific/Chatham', 'Pacific/Chatham', here, hour])
  },
)
