import { stat } from 'node:fs/promises'
import { isRecord } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import {
  type AllowedLoopback,
  readPartLinks,
  type UploadLinks,
  uselessAnswer,
} from '../library-cache/part-links.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'

/** A file of a Post on its way to the storage. */
export type OutgoingFile = {
  readonly path: string
  readonly size: number
  /** As sentences about its sending name it: "the Post's video". */
  readonly name: string
  /** As sentences about its links name it: "the video". */
  readonly linkName: string
}

/** The links of a file, or that the storage has it whole. */
export type FileLinks = UploadLinks | 'complete'

export async function outgoingFile(path: string, name: string, linkName: string): Promise<OutgoingFile> {
  const { size } = await stat(path).catch((error: unknown) => {
    const form = 'Vellora could not read {name} to send it: {problem}'
    const values = { name: asSentence(name), problem: describeFailure(error) }
    throw new LibraryCacheError(sentence(form, values), false)
  })
  return { path, size, name, linkName }
}

export function readFileLinks(
  entry: unknown,
  { size, linkName }: OutgoingFile,
  allowLoopback: AllowedLoopback,
): FileLinks {
  if (!isRecord(entry)) throw uselessAnswer(sentence('no links for {name}', { name: linkName }))
  const isComplete = entry.complete === true && entry.size === size
  return isComplete ? 'complete' : readPartLinks(entry, size, linkName, allowLoopback)
}

/** How many bytes of some files the storage has. Each count is reported once. */
export type UploadProgress = { readonly add: (bytes: number) => void; readonly report: () => void }

export function uploadProgress(
  total: number,
  doneBefore: number,
  onProgress: ((done: number, total: number) => void) | undefined,
): UploadProgress {
  let done = doneBefore
  let reported: number | undefined

  function report() {
    if (done === reported) return
    reported = done
    onProgress?.(done, total)
  }

  return {
    report,
    add(bytes) {
      done += bytes
      report()
    },
  }
}
