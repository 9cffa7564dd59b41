import { isTextList } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { checkNewFolder } from '@vellora/records/library/library.ts'
import { assetEditProblemText, checkAssetRename } from '@vellora/records/library/library-edit.ts'
import { type AssetActionsSource, BAD_FOLDER_NAME } from '../../library/asset-actions-source.ts'
import { ASSET_ACTIONS_CHANNELS } from '../../library/window-calls.ts'
import { argument, checked, orNull, pageIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const assetIdOf = argument(isRecordId, "That is not an Asset of Vellora's.")
const folderIdOf = argument(isRecordId, "That is not a Folder of Vellora's.")
const heldIdsOf = argument(isTextList, 'That is not what the Folder holds.')
const assetNameOf = (name: unknown) => checked(checkAssetRename({ name }), assetEditProblemText).name
const folderNameOf = (name: unknown) => checked(checkNewFolder({ name }), BAD_FOLDER_NAME).name

const OF_ASSET = [pageIdOf, assetIdOf] as const
const OF_FOLDER = [pageIdOf, folderIdOf] as const

export function serveAssetActions(link: WindowLink, source: AssetActionsSource | undefined): void {
  link.handleWindowCalls(assetActionsHandlers(source))
}

export function assetActionsHandlers(source: AssetActionsSource | undefined): WindowHandlers {
  return handlersOf(ASSET_ACTIONS_CHANNELS, {
    ...passingOnTo(source)({
      move: ['move the Asset', ...OF_ASSET, folderIdOf],
      rename: ['rename the Asset', ...OF_ASSET, assetNameOf],
      copy: ['copy the Asset', ...OF_ASSET, pageIdOf],
      remove: ['delete the Asset', ...OF_ASSET],
      paste: ['paste the Asset', ...OF_ASSET, pageIdOf, folderIdOf, orNull(assetNameOf)],
      removeFolder: ['delete the Folder', ...OF_FOLDER, heldIdsOf],
      moveFolder: ['move the Folder', ...OF_FOLDER, orNull(folderIdOf)],
      renameFolder: ['rename the Folder', ...OF_FOLDER, folderNameOf],
    }),
    // The Folder that it goes into is checked before the name.
    makeFolder: answeringFrom(source)('make the Folder', (actions, page, name, parent) => {
      const [pageId, parentId] = [pageIdOf(page), orNull(folderIdOf)(parent)]
      return actions.makeFolder(pageId, folderNameOf(name), parentId)
    }),
  })
}
