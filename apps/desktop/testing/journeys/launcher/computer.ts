import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { copyFile, mkdir, readFile, writeFile } from 'node:fs/promises'
import { delimiter, dirname, join } from 'node:path'
import { createInterface } from 'node:readline'
import type { ComputerSettings } from '@vellora/records/accounts/computer-settings.ts'
import { VIDEO_ENVIRONMENT } from '../../../build-video.ts'
import { aiStandInEnvironment } from '../../stand-ins/ai/ai-stand-in.ts'
import { engineStandInEnvironment } from '../../stand-ins/engines/engine-stand-ins.ts'
import { forgetSignIns } from '../../stand-ins/forget-sign-ins.ts'
import { temporaryFolder } from './leftovers.ts'

export type Computer = {
  readonly dataFolder: string
  readonly homeFolder: string
  /** Where the AI stand-in reads how to behave. */
  readonly aiFolder: string
  readonly environment: Readonly<Record<string, string | undefined>>
  /** What Vellora has handed to the person's browser or file manager, oldest first. */
  readonly openedAddresses: () => Promise<readonly string[]>
  readonly end: () => Promise<void>
}

const WITH_KEYRING = join(import.meta.dirname, '../../../../../script/with-keyring')

/** All that is inherited: no key, sign-in or desktop of the machine reaches Vellora. */
export const INHERITED_VARIABLES = [
  'LANG',
  'TZ',
  'TMPDIR',
  'VELLORA_CHROMIUM',
  'ProgramFiles',
  'ProgramFiles(x86)',
]

/** A computer with folders, a session bus and a credential store of its own. */
export async function makeComputer(settings: Partial<ComputerSettings>): Promise<Computer> {
  const folder = temporaryFolder('computer')
  const dataFolder = join(folder.path, 'data')
  const homeFolder = join(folder.path, 'home')
  const aiFolder = join(folder.path, 'ai')
  const programs = join(folder.path, 'bin')
  await Promise.all([dataFolder, homeFolder, aiFolder, programs].map(path => mkdir(path)))
  await writeFile(join(dataFolder, 'computer-settings.json'), JSON.stringify(settings))
  const openedLog = join(folder.path, 'opened.log')
  await putRecordingOpener(openedLog, { programs, dataFolder })
  const credentialService = `VelloraTest ${dataFolder}`
  const environment = {
    ...Object.fromEntries(INHERITED_VARIABLES.map(name => [name, process.env[name]])),
    PATH: [programs, dirname(process.execPath), process.env.PATH].join(delimiter),
    HOME: homeFolder,
    USERPROFILE: homeFolder,
    VELLORA_CREDENTIAL_SERVICE: credentialService,
    ...VIDEO_ENVIRONMENT,
    ...aiStandInEnvironment({ folder: aiFolder }),
    ...engineStandInEnvironment(),
  }
  // Windows has one store for each account.
  const keyring =
    process.platform === 'win32'
      ? { busAddress: undefined, end: () => forgetSignIns(credentialService) }
      : await startKeyring(environment)
  return {
    dataFolder,
    homeFolder,
    aiFolder,
    environment: { ...environment, DBUS_SESSION_BUS_ADDRESS: keyring.busAddress },
    openedAddresses: async () =>
      (await readFile(openedLog, 'utf8').catch(() => '')).split('\n').filter(Boolean),
    end: () => keyring.end().then(folder.remove),
  }
}

/** Takes the place of the program that hands addresses to the person's browser. */
async function putRecordingOpener(
  log: string,
  { programs, dataFolder }: { readonly programs: string; readonly dataFolder: string },
): Promise<void> {
  if (process.platform === 'win32') {
    // Vellora runs "rundll32.exe url.dll,FileProtocolHandler ADDRESS". Node.js looks for such a script where it is started.
    await copyFile(process.execPath, join(programs, 'rundll32.exe'))
    const script = `require('fs').appendFileSync(${JSON.stringify(log)}, process.argv[2] + '\\n')`
    await writeFile(join(dataFolder, 'url.dll,FileProtocolHandler'), script)
  } else {
    // Behind an address that others must not read stands a page that leads on to it.
    const script = `#!/bin/sh
case "$1" in
  *.html) sed -n '/; url=/{s/.*; url=\\(.*\\)">$/\\1/;s/&amp;/\\&/g;p;}' "$1" ;;
  *) printf "%s\\n" "$1" ;;
esac >>"${log}"
`
    await writeFile(join(programs, 'xdg-open'), script, { mode: 0o755 })
    // It would name this machine's own browser.
    await writeFile(join(programs, 'xdg-mime'), '#!/bin/sh\n', { mode: 0o755 })
  }
}

/** It lasts until its input closes, so it cannot outlive this process. */
async function startKeyring(env: Computer['environment']) {
  const keyring = spawn(WITH_KEYRING, ['sh', '-c', 'echo "$DBUS_SESSION_BUS_ADDRESS"; exec cat'], {
    env,
    stdio: ['pipe', 'pipe', 'inherit'],
  })
  const exit = once(keyring, 'exit')
  for await (const busAddress of createInterface({ input: keyring.stdout })) {
    return {
      busAddress,
      async end() {
        keyring.stdin.end()
        await exit
      },
    }
  }
  throw new Error('The credential store could not be started.')
}
