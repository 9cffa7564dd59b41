import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { isDiskFull } from './base/disk-full.ts'
import type { Letter } from './base/mail.ts'
import { fillWithDemo } from './demo/demo.ts'
import { startOnlineService } from './service.ts'

const USAGE = 'Say where the data lies: main.ts --data FOLDER [--port NUMBER] [--demo] [--with-parent]'
const FILLED_ALREADY =
  'There are people here already, and they keep their passwords. For a new demo, choose another data folder.'
const NO_ROOM =
  "There is no room left on the disk for the online service's data. Free some space, then start it again."

/** Nobody else on this computer may read what the service writes. */
process.umask(0o077)

// On a full disk the log fails as an event, which would end the service.
process.stderr.on('error', () => {})

try {
  await run()
} catch (error) {
  console.error(isDiskFull(error) ? NO_ROOM : error instanceof Error ? error.message : error)
  process.exitCode = 1
}

async function run(): Promise<void> {
  const { values } = parseArgs({
    options: {
      data: { type: 'string' },
      port: { type: 'string' },
      demo: { type: 'boolean', default: false },
      'with-parent': { type: 'boolean', default: false },
    },
  })
  const port = values.port === undefined ? 'kept' : Number(values.port)
  if (!values.data || !isPort(port)) throw new Error(USAGE)
  const { secureAddress, service, stop } = await startOnlineService({
    dataFolder: values.data,
    port,
    // A demo is gone soon, and nobody backs it up.
    stateFolder: values.demo ? undefined : stateFolder(process.env),
    onMail: printMail,
  })
  if (values.demo) {
    const password = await fillWithDemo(service, values.data).catch(async error => {
      await stop()
      throw error
    })
    console.error(
      password ? `The demo's people are noa, amir and lina, with the password ${password}` : FILLED_ALREADY,
    )
  }

  process.once('SIGTERM', stop)
  if (values['with-parent']) {
    process.stdin.on('end', stop).on('error', stop).resume()
    // Windows gives a terminal's Ctrl+C to all of its programs, and the parent may still have something to save.
    process.on('SIGINT', () => {})
  } else process.once('SIGINT', stop)
  console.log(JSON.stringify({ address: secureAddress }))
}

/** Of the account, not beside the data: the application's data folder, which people back up as a whole, holds that, too. */
function stateFolder({ LOCALAPPDATA, XDG_STATE_HOME, HOME }: NodeJS.ProcessEnv): string | undefined {
  const folder = LOCALAPPDATA || XDG_STATE_HOME || (HOME && join(HOME, '.local', 'state'))
  return folder ? join(folder, 'vellora-online-service') : undefined
}

function isPort(port: number | 'kept'): boolean {
  return port === 'kept' || (Number.isInteger(port) && port >= 0 && port <= 65_535)
}

/** No mail leaves this machine, so the terminal is where a person finds its link. */
function printMail({ to, subject, text }: Letter): void {
  const links = text.match(/\b(?:https?:\/|vellora)\/\S+/g) ?? []
  // People's own words stand in a mail, and must not steer the terminal.
  const lines = [`Mail to ${to}: ${subject}`, ...links].map(line => line.replace(/\p{Cc}/gu, ' '))
  console.error(lines.join('\n  '))
}
