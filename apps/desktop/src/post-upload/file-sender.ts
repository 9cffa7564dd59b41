import { open } from 'node:fs/promises'
import { capitalised } from '@vellora/records/core/capitalised.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { type HeldPart, heldPartIsSame, partsToCompare } from '@vellora/records/library/upload.ts'
import { heldParts, md5Of } from '../library-cache/held-parts.ts'
import type { PartReceipt, UploadLinks } from '../library-cache/part-links.ts'
import { partReader, placeParts } from '../library-cache/part-reader.ts'
import { type Destination, sendPart } from '../library-cache/send-part.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'

export type FileSenderDeps = {
  readonly fetch: typeof fetch
  /** How long a part of the smallest size may take. */
  readonly partTimeoutMs: number
  readonly destination: Destination
}

export type FileToSend = {
  readonly path: string
  /** The file as sentences name it: "the Post's video". */
  readonly name: string
  readonly links: UploadLinks
  readonly signal?: AbortSignal | undefined
  /** Called with the bytes that the storage has: once those that it had before, then each part. */
  readonly onBytes?: ((count: number) => void) | undefined
}

/** Sends a file part by part, without those that the storage holds from an earlier try. */
export function fileSender({ fetch, partTimeoutMs, destination }: FileSenderDeps) {
  return async (file: FileToSend): Promise<readonly PartReceipt[]> => {
    const { path, name, links, signal, onBytes } = file
    const parts = placeParts(links.parts)
    const stored = await storedBefore(fetch, file)
    const handle = await open(path).catch((error: unknown) => {
      throw new LibraryCacheError(
        sentence('Vellora could not read {name} to send it: {problem}', {
          name: asSentence(name),
          problem: describeFailure(error),
        }),
        false,
      )
    })
    try {
      const read = partReader(
        handle,
        parts,
        () =>
          new LibraryCacheError(
            sentence('{What} changed while Vellora was reading it to send it.', {
              What: asSentence(capitalised(name)),
            }),
            true,
          ),
      )
      const receipts = new Map<number, PartReceipt>()
      let storedBytes = 0
      for (const { part, held: same } of partsToCompare(parts, stored)) {
        signal?.throwIfAborted()
        if (!heldPartIsSame(same, await md5Of(await read(part)))) continue
        receipts.set(part.partNumber, { partNumber: part.partNumber, etag: same.etag })
        storedBytes += part.size
      }
      onBytes?.(storedBytes)
      for (const part of parts) {
        signal?.throwIfAborted()
        if (receipts.has(part.partNumber)) continue
        const options = { name, destination, timeoutMs: partTimeoutMs, signal }
        receipts.set(part.partNumber, await sendPart(fetch, part, await read(part), options))
        onBytes?.(part.size)
      }
      return parts.flatMap(({ partNumber }) => receipts.get(partNumber) ?? [])
    } finally {
      await handle.close()
    }
  }
}

/** A list that cannot be read costs only that the parts are sent again. */
async function storedBefore(
  fetch: FileSenderDeps['fetch'],
  { name, links, signal }: FileToSend,
): Promise<readonly HeldPart[]> {
  try {
    return await heldParts(fetch, links.listUrl, { name, signal })
  } catch {
    signal?.throwIfAborted()
    return []
  }
}
