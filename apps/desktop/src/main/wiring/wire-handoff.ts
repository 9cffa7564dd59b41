import { createHandoffKeeper } from '../../handoff/handoff-keeper.ts'
import { createHandoffSettingKeeper } from '../../handoff/handoff-setting.ts'
import { onlineHandoff } from '../../handoff/handoff-source.ts'
import { handoffHandlers } from '../handlers/handoff.ts'
import { DIALOG_WORDS, said } from '../window-calls/window-words.ts'
import type { WiringContext } from './context.ts'

/** Clips from Snipwell: the person's setting, and the keeper that takes them in. */
export function wireHandoff(context: WiringContext): void {
  const { runtime, link, session, fromOnline, dataFile, atQuit } = context
  const logger = context.log('handoff')
  const setting = createHandoffSettingKeeper({ session, store: dataFile('handoff-settings.json'), logger })
  const source = fromOnline(onlineHandoff)
  const keeper =
    source &&
    createHandoffKeeper({
      session,
      setting: setting.read,
      source,
      userData: runtime.paths.folder('data'),
      store: dataFile('handoff-clips.json'),
      logger,
    })
  if (keeper) atQuit(keeper.stop)

  async function chooseFolder(startAt?: string) {
    const words = { title: said(DIALOG_WORDS.handoffFolder), button: said(DIALOG_WORDS.useFolder) }
    const parent = runtime.windows.focused()
    return (
      await runtime.dialogs.chooseToOpen({ parent, ...words, ...(startAt && { startAt }), choose: 'folder' })
    )[0]
  }

  link.handleWindowCalls(
    handoffHandlers({ setting, source, chooseFolder, changed: () => void keeper?.checkNow() }),
  )
}
