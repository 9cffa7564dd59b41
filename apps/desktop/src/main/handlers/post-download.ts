import { extname } from 'node:path'
import { isString, isWholePositive, typedText } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { POST_DOWNLOAD_CHANNELS } from '../../post-media/window-calls.ts'
import type { DesktopRuntime } from '../../runtime/runtime.ts'
import {
  type DownloadSources,
  type PostDownloads,
  postDownloads,
  type SaveKind,
} from '../media/post-downloads.ts'
import { argument, NOT_A_POST, postIdOf, refuse } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { passingOnTo } from '../window-calls/passing-on.ts'
import { answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'
import { DIALOG_WORDS, said } from '../window-calls/window-words.ts'

const SAVE_FILE = 'save the file'

const versionOf = argument(isWholePositive, NOT_A_POST)
const libraryIdOf = argument(isRecordId, 'That is not a file of the Library.')

export function servePostDownload(
  link: WindowLink,
  runtime: DesktopRuntime,
  sources: DownloadSources | undefined,
): void {
  const { dialogs, windows } = runtime
  const downloads =
    sources &&
    postDownloads(sources, {
      downloadsFolder: runtime.paths.folder('downloads'),
      fetch: runtime.network.fetch,
      chooseFile: (suggested, kind) =>
        dialogs.chooseToSave({ parent: windows.focused(), suggested, ...saveDialogWords(suggested, kind) }),
      async chooseFolder(startAt) {
        const words = { title: said(DIALOG_WORDS.picturesFolder), button: said(DIALOG_WORDS.saveHere) }
        return (
          await dialogs.chooseToOpen({ parent: windows.focused(), ...words, startAt, choose: 'folder' })
        )[0]
      },
      showInFolder: path => runtime.addresses.showInFolder(path),
      onProgress: progress => link.tellEveryWindow(POST_DOWNLOAD_CHANNELS.progress, progress),
    })
  link.handleWindowCalls(postDownloadHandlers(downloads))
}

export function postDownloadHandlers(downloads: PostDownloads | undefined): WindowHandlers {
  const online = answeringFrom(downloads, SAVE_FILE)
  return handlersOf(POST_DOWNLOAD_CHANNELS, {
    save: online('save the Post', (saver, page, post, version, kind, name) => {
      const asked = { pageId: postIdOf(page), postId: postIdOf(post), version: versionOf(version) }
      if (kind === 'video') return saver.saveVideo(asked, name)
      return kind === 'pictures' ? saver.savePictures(asked, name) : refuse(NOT_A_POST)
    }),
    ...passingOnTo(downloads, SAVE_FILE)({ saveAsset: [SAVE_FILE, libraryIdOf, libraryIdOf, typedText] }),
    show: () => downloads?.showLast(),
    cancel(pageId, id) {
      if (isString(pageId) && isString(id)) downloads?.cancel({ pageId, id })
    },
  })
}

function saveDialogWords(suggested: string, kind: SaveKind) {
  const extension = extname(suggested).slice(1)
  const name = said(kind === 'pictures' ? DIALOG_WORDS.picture : DIALOG_WORDS.video)
  return {
    title: said(kind === 'asset' ? DIALOG_WORDS.saveVideo : DIALOG_WORDS.savePost),
    kinds: extension === '' ? [] : [{ name, extensions: [extension] }],
  }
}
