import { realpath } from 'node:fs/promises'
import { basename } from 'node:path'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { checkDroppedPaths, FILING_FILES_MAX } from '@vellora/records/library/dropped-files.ts'
import { checkUndoFiling } from '@vellora/records/library/filing-outcome.ts'
import type { FilingDone, PageFilingProgress } from '@vellora/records/library/filing-progress.ts'
import { checkDroppedFiles } from '../../library/dropped-files.ts'
import type { FilingWatch, LibraryFiling } from '../../library/library-filing.ts'
import { LIBRARY_FILING_CHANNELS } from '../../library/window-calls.ts'
import type { DesktopRuntime } from '../../runtime/runtime.ts'
import type { SessionKeeper } from '../../session/session-keeper.ts'
import { asLongWork } from '../shell/long-work.ts'
import { argument, checked, pageIdOf, refuse } from '../window-calls/arguments.ts'
import { handlersOf, type WindowHandlers } from '../window-calls/handlers-of.ts'
import { answering, answeringFrom } from '../window-calls/reading.ts'
import type { WindowLink } from '../window-calls/window-calls.ts'
import { DIALOG_WORDS, said } from '../window-calls/window-words.ts'

export type LibraryFilingHandlersDeps = {
  readonly filing: LibraryFiling | undefined
  /** The application's own folders, out of which nothing may be filed. */
  readonly appFolders: readonly string[]
  readonly chooseFiles: () => Promise<readonly string[]>
  readonly onProgress: (progress: PageFilingProgress) => void
  readonly session: Pick<SessionKeeper, 'onChange'>
}

const resendIdOf = argument(isRecordId, 'Vellora no longer has those files to send again. Drop them again.')

export function serveLibraryFiling(
  link: WindowLink,
  { dialogs, windows }: Pick<DesktopRuntime, 'dialogs' | 'windows'>,
  session: LibraryFilingHandlersDeps['session'],
  filing: LibraryFiling | undefined,
  appFolders: readonly string[],
): void {
  link.handleWindowCalls(
    libraryFilingHandlers({
      filing,
      appFolders,
      session,
      chooseFiles: () =>
        dialogs.chooseToOpen({
          parent: windows.focused(),
          title: said(DIALOG_WORDS.addFiles),
          choose: 'files',
        }),
      onProgress: progress => link.tellEveryWindow(LIBRARY_FILING_CHANNELS.progress, progress),
    }),
  )
}

export function libraryFilingHandlers(deps: LibraryFilingHandlersDeps): WindowHandlers {
  const online = answeringFrom(deps.filing, 'file files into the Library')
  const sendings = new Map<string, AbortController>()
  deps.session.onChange(({ phase }) => {
    // What is left of a drop would else be added by the next person who signs in.
    if (phase === 'signed_out') for (const sending of sendings.values()) sending.abort()
  })

  async function dropOf(paths: unknown) {
    const dropped = checked(checkDroppedPaths(paths), problem => problem)
    const drop = await checkDroppedFiles(dropped, deps.appFolders)
    return drop.ok ? { ...drop, dropped } : refuse(() => drop.problem)
  }

  /** A Page takes one drop at a time: a new one cancels the one being sent. */
  async function send(pageId: string, work: (watch: FilingWatch) => Promise<FilingDone>) {
    const sending = new AbortController()
    sendings.get(pageId)?.abort()
    sendings.set(pageId, sending)
    try {
      return await asLongWork('library-upload', () =>
        work({ signal: sending.signal, onProgress: progress => deps.onProgress({ pageId, ...progress }) }),
      )
    } finally {
      if (sendings.get(pageId) === sending) sendings.delete(pageId)
    }
  }

  return handlersOf(LIBRARY_FILING_CHANNELS, {
    file: online('file the dropped files', async (filing, page, paths) => {
      const pageId = pageIdOf(page)
      const drop = await dropOf(paths)
      const done = await send(pageId, watch => filing.file(pageId, drop, watch))
      return done.cancelled ? done : { ...done, notFiled: [...drop.notFiled, ...done.notFiled] }
    }),
    measure: online('look at the dropped files', async (filing, page, paths) => {
      const pageId = pageIdOf(page)
      const drop = await dropOf(paths)
      const folderName = await loneFolderName(drop.dropped, drop.paths)
      const measure = await filing.measure(pageId, drop.paths)
      // Not spread: its problem is worded when it is read, in the language of who reads it.
      return folderName ? Object.assign(measure, { folderName }) : measure
    }),
    resend: online('send the files again', (filing, page, id) => {
      const [pageId, resendId] = [pageIdOf(page), resendIdOf(id)]
      return send(pageId, watch => filing.resend(pageId, resendId, watch))
    }),
    undo: online('take back what was filed', async (filing, page, added) => {
      await filing.undo(
        pageIdOf(page),
        checked(
          checkUndoFiling(added, FILING_FILES_MAX),
          'That is not a drop Vellora filed, so it cannot be taken back.',
        ),
      )
      return null
    }),
    cancel: answering('cancel the upload', page => {
      sendings.get(pageIdOf(page))?.abort()
      return null
    }),
    choose: answering('choose files', deps.chooseFiles),
  })
}

/** `files` are real paths, so a file dropped through a link must be resolved before it is looked for. */
async function loneFolderName(
  [path, ...more]: readonly string[],
  files: readonly string[],
): Promise<string | undefined> {
  if (path === undefined || more.length > 0) return undefined
  return files.includes(await realpath(path)) ? undefined : basename(path)
}
