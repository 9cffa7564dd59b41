/*
 * Two passes decide what is filed: the paths are first checked with Vellora's own folders in hand,
 * then the filer takes what is left. Files left out in either pass end in one list, each with its
 * problem in the Member's language.
 */
import { type Language, spokenIn } from '@vellora/records/core/words.ts'
import { assetTypeOfFileName } from '@vellora/records/library/asset-file-types.ts'
import { describeFiling } from '@vellora/records/library/filing-outcome.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { checkDroppedFiles } from '../library/dropped-files.ts'
import type { LibraryFiling } from '../library/library-filing.ts'

type FootageFilerDeps = {
  readonly filer: Pick<LibraryFiling, 'file'>
  readonly appFolders: readonly string[]
  readonly language: Language
}

/** Files videos from a chat into the Page's Library. Throws a sentence for the Member when none could be filed. */
export function footageFiler({ filer, appFolders, language }: FootageFilerDeps) {
  const problemOf = (refusal: { readonly problem: string }) =>
    spokenIn(language, () => translated(refusal.problem))
  return async (pageId: string, paths: readonly string[], signal: AbortSignal) => {
    const dropped = await checkDroppedFiles(paths, appFolders)
    if (!dropped.ok) throw new Error(problemOf(dropped))
    // `signal` reaches the filing only; the check before it runs to its end.
    const done = await filer.file(pageId, dropped, { signal })
    // Joined before the throw below, so that its sentence covers both passes. If the check leaves
    // out one of three files and the filer the other two, all three are described.
    const notFiled = [...dropped.notFiled, ...done.notFiled]
    if (done.filed.length === 0)
      throw new Error(spokenIn(language, () => describeFiling({ ...done, notFiled }).text))
    return {
      filed: done.filed.map(({ assetId, name, folderId, folderName }) => ({
        assetId,
        name,
        type: assetTypeOfFileName(name),
        folderId,
        folderName,
      })),
      notFiled: notFiled.map(entry => ({ name: entry.name, problem: problemOf(entry) })),
    }
  }
}
