import { stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { sentence, sentenceBy, sentences, type Wording } from '@vellora/records/core/sentence.ts'
import { assetTypeOfFileName } from '@vellora/records/library/asset-file-types.ts'
import { dropOverRoomProblem, droppedFileProblem } from '@vellora/records/library/dropped-files.ts'
import type { FilingFile } from '@vellora/records/library/filing-plan.ts'
import type { NotFiledEntry } from '@vellora/records/library/filing-progress.ts'
import { isOverRoom, type LibraryRoom, overRoomReason } from '@vellora/records/library/library-room.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { describeFailure } from '../session/describe-failure.ts'

export type FileToFile = FilingFile & { readonly path: string }

export type SortedFiles = {
  readonly files: readonly FileToFile[]
  readonly bytes: number
  readonly notFiled: readonly NotFiledEntry[]
}

/** Sorts paths into the files that the Library can hold and those that it cannot. */
export async function lookAt(paths: readonly string[]): Promise<SortedFiles> {
  const files: FileToFile[] = []
  const notFiled: NotFiledEntry[] = []
  for (const path of new Set(paths)) {
    const name = basename(path)
    try {
      const facts = await stat(path)
      const problem = sentenceBy(() => droppedFileProblem({ name, isFile: facts.isFile(), size: facts.size }))
      if (problem) notFiled.push(notFiledEntry(name, problem))
      else files.push({ path, name, type: assetTypeOfFileName(name), size: facts.size })
    } catch (error) {
      const detail = describeFailure(error)
      notFiled.push(
        notFiledEntry(name, sentence('Vellora could not read "{name}": {detail}', { name, detail })),
      )
    }
  }
  return { files, notFiled, bytes: files.reduce((sum, { size }) => sum + size, 0) }
}

/** Its problem is said when it is read, in the language of who reads it. */
export function notFiledEntry(name: string, problem: Wording): NotFiledEntry {
  return {
    name,
    get problem() {
      return translated(problem)
    },
  }
}

export function roomProblem(room: LibraryRoom | undefined, bytes: number): Wording | undefined {
  return isOverRoom(room)
    ? sentences(
        sentenceBy(() => overRoomReason(room)),
        'Vellora did not file the files. Delete files you no longer need from it.',
      )
    : sentenceBy(() => dropOverRoomProblem(room, bytes))
}
