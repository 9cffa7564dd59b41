import { copyClipAgain } from '../../handoff/clip-store.ts'
import { createHandoffKeeper } from '../../handoff/handoff-keeper.ts'
import { createHandoffSettingKeeper } from '../../handoff/handoff-setting.ts'
import { onlineHandoff } from '../../handoff/handoff-source.ts'
import { handoffHandlers } from '../handlers/handoff.ts'
import { DIALOG_WORDS, said } from '../window-calls/window-words.ts'
import type { WiringContext } from './context.ts'

export type WiredHandoff = {
  /** Brings a Clip's video from the Handoff folder once more, if it is there. */
  readonly copyClipAgain: (clipId: string) => Promise<void>
}

/** Clips from Snipwell: the person's setting, and the keeper that takes them in. */
export function wireHandoff(context: WiringContext): WiredHandoff {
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
  return {
    async copyClipAgain(clipId) {
      const folder = (await setting.read())?.folder
      if (folder) await copyClipAgain(folder, runtime.paths.folder('data'), clipId)
    },
  }
}
