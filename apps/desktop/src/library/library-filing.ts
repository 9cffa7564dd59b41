import { randomUUID } from 'node:crypto'
import type { DropMeasure, FilingDone } from '@vellora/records/library/filing-progress.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { FolderPaths } from './dropped-files.ts'
import { lookAt, roomProblem } from './filing-look.ts'
import { type FilingDeps, type FilingRun, runFiling } from './filing-run.ts'
import type { TakeBack } from './take-back-source.ts'

export const FILING_ASK_TIMEOUT_MS = 2 * 60_000
const RESENDS_KEPT = 20

/** Paths that `checkDroppedFiles` has passed. */
export type Drop = { readonly paths: readonly string[]; readonly folders?: FolderPaths }

/** An abort takes back what the filing has added. */
export type FilingWatch = Partial<Pick<FilingRun, 'onProgress' | 'signal'>>

export type LibraryFiling = {
  readonly file: (pageId: string, drop: Drop, watch?: FilingWatch) => Promise<FilingDone>
  readonly measure: (pageId: string, paths: readonly string[]) => Promise<DropMeasure>
  readonly resend: (pageId: string, resendId: string, watch?: FilingWatch) => Promise<FilingDone>
  readonly undo: TakeBack
}

export function libraryFiling(deps: FilingDeps): LibraryFiling {
  const resends = new Map<string, { readonly pageId: string; readonly drop: Drop }>()

  async function file(pageId: string, drop: Drop, watch: FilingWatch = {}): Promise<FilingDone> {
    const { onProgress = () => {}, signal = new AbortController().signal } = watch
    const look = await lookAt(drop.paths)
    if (look.files.length === 0) return { filed: [], notFiled: look.notFiled, madeFolderIds: [] }
    const view = await deps.library.view(pageId)
    const problem = roomProblem(view.room, look.bytes)
    if (problem) throw new LibraryCacheError(problem, false)
    const folderPaths = drop.folders ?? new Map()
    const { done, unsent } = await runFiling(deps, { pageId, view, look, folderPaths, onProgress, signal })
    if (unsent.length === 0) return done
    const resendId = randomUUID()
    resends.set(resendId, { pageId, drop: { paths: unsent, folders: folderPaths } })
    for (const old of [...resends.keys()].slice(0, -RESENDS_KEPT)) resends.delete(old)
    return { ...done, resendId }
  }

  return {
    file,
    undo: deps.takeBack,

    async measure(pageId, paths) {
      const { files, bytes } = await lookAt(paths)
      const problem = files.length > 0 && roomProblem((await deps.library.view(pageId)).room, bytes)
      const measure = { files: files.length, bytes }
      if (!problem) return measure
      return {
        ...measure,
        get problem() {
          return translated(problem)
        },
      }
    },

    async resend(pageId, resendId, watch) {
      const kept = resends.get(resendId)
      if (kept?.pageId !== pageId) {
        throw new LibraryCacheError(
          'Vellora no longer has those files to send again (it was restarted, or they were sent again already). Drop them again.',
          false,
        )
      }
      resends.delete(resendId)
      try {
        return await file(pageId, kept.drop, watch)
      } catch (error) {
        // Nothing was sent, so the same id must work for the next try.
        resends.set(resendId, kept)
        throw error
      }
    },
  }
}
