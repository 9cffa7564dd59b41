import { writeFile } from 'node:fs/promises'
import { setTimeout as wait } from 'node:timers/promises'
import { messageOf } from '../../base/error-message.ts'
import type { WiringContext } from './context.ts'

/** The first screen comes in with a short motion, and reads what it shows. */
const SETTLING_MS = 2_000

/** What `script/start` asks of a run from source. `sessionStarted` settles once it is known who is signed in. */
export function wireSourceRun(context: WiringContext, sessionStarted: Promise<void>): void {
  const { application } = context.runtime
  if (application.isPackaged || !application.hasSwitch('vellora-from-terminal')) return
  const signedIn = sessionStarted.then(() => signInToDemo(context))
  Promise.all([firstPaint(context), signedIn])
    .then(() => announce(context))
    .catch(error => console.error(messageOf(error)))
}

async function signInToDemo({ session }: WiringContext): Promise<void> {
  const { VELLORA_DEMO_LOGIN: login, VELLORA_DEMO_PASSWORD: password } = process.env
  if (login && password && session.state().phase === 'signed_out') await session.signIn({ login, password })
}

async function firstPaint({ runtime }: WiringContext): Promise<void> {
  const [window] = runtime.windows.all()
  if (window) await new Promise<void>(resolve => window.onReadyToShow(resolve))
}

async function announce({ runtime, unseen, dataPath }: WiringContext): Promise<void> {
  const ending =
    runtime.application.platform === 'win32' ? 'quit it from its tray icon.' : `run: kill ${process.pid}`
  console.log(`Vellora is up. To end it, press Ctrl+C here, or ${ending}`)
  if (!unseen) return
  await wait(SETTLING_MS)
  const picture = await runtime.windows.all()[0]?.capture()
  if (!picture) return
  const path = dataPath('window.png')
  await writeFile(path, picture)
  console.log(`There is no display here, so the window is unseen. A picture of it: ${path}`)
}
