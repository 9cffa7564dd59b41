import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { delimiter, dirname, join } from 'node:path'
import { createInterface } from 'node:readline'
import type { ComputerSettings } from '@vellora/records/accounts/computer-settings.ts'
import { VIDEO_ENVIRONMENT } from '../../../build-video.ts'
import { aiStandInEnvironment } from '../../stand-ins/ai/ai-stand-in.ts'
import { engineStandInEnvironment } from '../../stand-ins/engines/engine-stand-ins.ts'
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
const INHERITED = ['LANG', 'TZ', 'TMPDIR', 'VELLORA_CHROMIUM']

const RECORDING_OPENER = '#!/bin/sh\nprintf "%s\\n" "$1" >>"$0.log"\n'

/** A computer with folders, a session bus and a credential store of its own. */
export async function makeComputer(settings: Partial<ComputerSettings>): Promise<Computer> {
  const folder = temporaryFolder('computer')
  const dataFolder = join(folder.path, 'data')
  const homeFolder = join(folder.path, 'home')
  const aiFolder = join(folder.path, 'ai')
  const programs = join(folder.path, 'bin')
  const opener = join(programs, 'xdg-open')
  await Promise.all([dataFolder, homeFolder, aiFolder, programs].map(path => mkdir(path)))
  await writeFile(join(dataFolder, 'computer-settings.json'), JSON.stringify(settings))
  await writeFile(opener, RECORDING_OPENER, { mode: 0o755 })
  const environment = {
    ...Object.fromEntries(INHERITED.map(name => [name, process.env[name]])),
    PATH: [programs, dirname(process.execPath), process.env.PATH].join(delimiter),
    HOME: homeFolder,
    VELLORA_CREDENTIAL_SERVICE: `VelloraTest ${dataFolder}`,
    ...VIDEO_ENVIRONMENT,
    ...aiStandInEnvironment({ folder: aiFolder }),
    ...engineStandInEnvironment(),
  }
  const keyring = await startKeyring(environment)
  return {
    dataFolder,
    homeFolder,
    aiFolder,
    environment: { ...environment, DBUS_SESSION_BUS_ADDRESS: keyring.busAddress },
    openedAddresses: async () =>
      (await readFile(`${opener}.log`, 'utf8').catch(() => '')).split('\n').filter(Boolean),
    end: () => keyring.end().then(folder.remove),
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
