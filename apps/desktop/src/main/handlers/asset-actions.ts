import { isTextList } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { checkNewFolder } from '@vellora/records/library/library.ts'
import { assetEditProblemText, checkAssetRename } from '@vellora/records/library/library-edit.ts'
import { type AssetActionsSource, BAD_FOLDER_NAME } from '../../library/asset-actions-source.ts'
import { ASSET_ACTIONS_CHANNELS } from '../../library/window-calls.ts'
import { argument, checked, pageIdOf } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'

const assetIdOf = argument(isRecordId, "That is not an Asset of Vellora's.")
const folderIdOf = argument(isRecordId, "That is not a Folder of Vellora's.")
const heldIdsOf = argument(isTextList, 'That is not what the Folder holds.')
const parentIdOf = (parent: unknown) => (parent === null ? null : folderIdOf(parent))
const assetNameOf = (name: unknown) => checked(checkAssetRename({ name }), assetEditProblemText).name
const folderNameOf = (name: unknown) => checked(checkNewFolder({ name }), BAD_FOLDER_NAME).name

export function serveAssetActions(link: WindowLink, source: AssetActionsSource | undefined): void {
  link.handleWindowCalls(assetActionsHandlers(source))
}

export function assetActionsHandlers(source: AssetActionsSource | undefined): WindowHandlers {
  const online = answeringFrom(source)
  const change = (
    what: string,
    work: (actions: AssetActionsSource, ...args: readonly unknown[]) => Promise<void>,
  ) => online(what, (actions, ...args) => work(actions, ...args).then(() => null))

  return handlersOf(ASSET_ACTIONS_CHANNELS, {
    move: change('move the Asset', (actions, page, asset, folder) =>
      actions.move(pageIdOf(page), assetIdOf(asset), folderIdOf(folder)),
    ),
    rename: change('rename the Asset', (actions, page, asset, name) =>
      actions.rename(pageIdOf(page), assetIdOf(asset), assetNameOf(name)),
    ),
    copy: online('copy the Asset', (actions, page, asset, toPage) =>
      actions.copy(pageIdOf(page), assetIdOf(asset), pageIdOf(toPage)),
    ),
    remove: change('delete the Asset', (actions, page, asset) =>
      actions.remove(pageIdOf(page), assetIdOf(asset)),
    ),
    paste: online('paste the Asset', (actions, page, asset, toPage, folder, name) =>
      actions.paste(
        pageIdOf(page),
        assetIdOf(asset),
        pageIdOf(toPage),
        folderIdOf(folder),
        name === null ? null : assetNameOf(name),
      ),
    ),
    removeFolder: change('delete the Folder', (actions, page, folder, holds) =>
      actions.removeFolder(pageIdOf(page), folderIdOf(folder), heldIdsOf(holds)),
    ),
    makeFolder: online('make the Folder', (actions, page, name, parent) => {
      const [pageId, parentId] = [pageIdOf(page), parentIdOf(parent)]
      return actions.makeFolder(pageId, folderNameOf(name), parentId)
    }),
    moveFolder: change('move the Folder', (actions, page, folder, parent) =>
      actions.moveFolder(pageIdOf(page), folderIdOf(folder), parentIdOf(parent)),
    ),
    renameFolder: change('rename the Folder', (actions, page, folder, name) =>
      actions.renameFolder(pageIdOf(page), folderIdOf(folder), folderNameOf(name)),
    ),
  })
}
