import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { bootstrap } from './setup/bootstrap.mjs'
import { fail, ROOT } from './setup/commands.mjs'
import { PROJECT_NODE } from './setup/packages.mjs'

const USAGE = `Starts Vellora, with an online service of its own on this computer unless VELLORA_ONLINE_URL names another.
  script/start [--demo] [--hidden] [--user-data-dir=FOLDER]
    --demo             opens signed in, with people and Pages to look at and a stand-in for the AI; new data each time
    --hidden           stays in the tray, as at login
    --user-data-dir    where the data lies; else in VelloraDev, in the person's configuration folder
                       (the demo's goes into a new folder inside it, and is then kept)`

const args = process.argv.slice(2)
if (!args.every(argument => /^(--demo|--hidden|--user-data-dir=.+)$/.test(argument))) fail(USAGE)

await bootstrap({ forTests: false })
// The person's own folder stays the current one: it may be what FOLDER starts from.
const vellora = spawn(PROJECT_NODE, [join(ROOT, 'script/start.ts'), ...args], { stdio: 'inherit' })
// A terminal's Ctrl+C reaches both.
process.on('SIGINT', () => {})
for (const signal of ['SIGTERM', 'SIGHUP']) process.on(signal, () => vellora.kill(signal))
vellora.on('exit', code => process.exit(code ?? 1))
