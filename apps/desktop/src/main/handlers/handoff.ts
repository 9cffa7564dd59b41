import type { HandoffChange, HandoffSetting, HandoffView } from '@vellora/records/footage/clip/handoff.ts'
import { folderIsThere } from '../../handoff/handoff-folder.ts'
import { checkHandoffChange, type HandoffSettingKeeper } from '../../handoff/handoff-setting.ts'
import type { HandoffSource } from '../../handoff/handoff-source.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import { HANDOFF_CHANNELS } from '../../settings/window-calls.ts'
import { refuse } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answering, answeringFrom } from '../window-calls/reading.ts'

type Choices = Pick<HandoffSource, 'clipPipelines'>

export type HandoffDeps = {
  readonly setting: HandoffSettingKeeper
  readonly source: Choices | undefined
  readonly chooseFolder: (startAt?: string) => Promise<string | undefined>
  readonly changed: () => void
}

/** The setting lives on this Computer: only its Clip Pipelines are asked of the online service. */
export function handoffHandlers({ setting, source, chooseFolder, changed }: HandoffDeps): WindowHandlers {
  const online = answeringFrom(source)

  async function view(): Promise<HandoffView> {
    const kept = (await setting.read()) ?? null
    return { setting: kept, folderThere: kept !== null && (await folderIsThere(kept.folder)) }
  }

  return handlersOf(HANDOFF_CHANNELS, {
    handoff: answering('read the Clips setting', view),
    handoffChoices: online('read your Clip Pipelines', choices => choices.clipPipelines()),
    chooseHandoffFolder: answering('choose a folder', async startAt => ({
      folder:
        (await chooseFolder(typeof startAt === 'string' && startAt !== '' ? startAt : undefined)) ?? null,
    })),
    changeHandoff: online('save the Clips setting', async (choices, typed) => {
      const change = checkHandoffChange(typed)
      if (!change.ok) return refuse('That is not a setting of Clips from Snipwell.')
      const wanted = change.value && (await settingOf(change.value, choices))
      await setting.keep(wanted)
      const now = await view()
      if (now.setting?.folder !== wanted?.folder || now.setting?.pipelineId !== wanted?.pipelineId) {
        throw new LibraryCacheError('Vellora could not keep this setting on this computer. Try again.', true)
      }
      changed()
      return now
    }),
  })
}

async function settingOf(
  { folder, pageId, pipelineId }: HandoffChange,
  choices: Choices,
): Promise<HandoffSetting> {
  if (!(await folderIsThere(folder))) refuse('That folder is not there.')
  const chosen =
    (await choices.clipPipelines()).find(each => each.pageId === pageId && each.pipelineId === pipelineId) ??
    refuse('That Pipeline does not make Posts from Clips on a Page where you can make Posts.')
  return { folder, ...chosen }
}
