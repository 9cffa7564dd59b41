import { t } from '@vellora/records/core/words.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { wordingOf } from '../base/worded-error.ts'
import { claimData } from '../runtime/data-version.ts'
import type { DesktopRuntime } from '../runtime/runtime.ts'
import { prepareStart } from './before-ready.ts'
import { staysUnseen } from './shell/quiet-window.ts'
import { inWindowsWords } from './window-calls/window-words.ts'
import { wireApplication } from './wiring/start-up-wiring.ts'

/** Starts Vellora, or brings its window forward when it runs already. A start that fails says why, and quits. */
export async function startVellora(runtime: DesktopRuntime): Promise<void> {
  const { application, dialogs } = runtime
  try {
    await start(runtime)
  } catch (error) {
    const title = inWindowsWords(() => t('Vellora could not start'))
    // Nobody could read or close a box in an unseen run.
    if (staysUnseen(application)) console.error(`${title}\n`, error)
    else
      await dialogs.showError(
        title,
        inWindowsWords(() => translated(wordingOf(error))),
      )
    application.quit()
  }
}

async function start(runtime: DesktopRuntime): Promise<void> {
  const { application, paths } = runtime
  const facts = await prepareStart(runtime)
  if (!(await application.takeSingleInstanceLock())) {
    application.quit()
    return
  }
  claimData(paths.folder('data'))
  const wiring = application.whenReady().then(() => wireApplication(runtime, facts))
  application.onSecondInstance(() => {
    wiring.then(
      shell => shell.openWindow(),
      () => {},
    )
  })
  await wiring
}
