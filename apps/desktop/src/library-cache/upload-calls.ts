import { fieldsOf, isText } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import {
  asSentence,
  type Sentence,
  sentence,
  sentenceBy,
  sentences,
  type Wording,
} from '@vellora/records/core/sentence.ts'
import { ASSET_MAX_BYTES, type AssetType } from '@vellora/records/library/library.ts'
import { overRoomReason } from '@vellora/records/library/library-room.ts'
import { onlineAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { onlineAsker, type SourceDependencies } from '../session/online-asker.ts'
import type { OnlineAnswered } from '../session/online-service.ts'
import { isLibraryFull, libraryOverRoomIn, libraryRoomIn } from './library-full.ts'
import { type AllowedLoopback, type PartLink, type PartReceipt, readParts, safeLink } from './part-links.ts'

export type AssetUpload = {
  readonly pageId: string
  readonly folderId: string
  readonly name: string
  readonly type: AssetType
  /** The path on this Computer. */
  readonly file: string
  readonly savedFromPost?: string
  readonly description?: string
  readonly filedByAgent?: true
  readonly signal?: AbortSignal | undefined
  /** Called with how many bytes the storage has; the count drops when parts have to be sent again. */
  readonly onProgress?: (storedBytes: number) => void
  /** Told when a try has failed and the next one waits, and when one has succeeded again. */
  readonly onWaiting?: (isWaiting: boolean) => void
}

/** An upload with the facts that its file had at the start. */
export type MeasuredUpload = AssetUpload & { readonly size: number; readonly mtimeMs: number }

export type AssetLinks = { readonly parts: readonly PartLink[]; readonly listUrl: string | undefined }
export type AssetPlace = { readonly folderId: string; readonly name: string }

export type UploadCalls = ReturnType<typeof uploadCalls>

const FORBIDDEN = 'Only an Editor or a Manager of the Page can add to its Library'
const FOLDER_GONE = 'The Folder to add to is not there any more.'

/** The online service's side of an upload into the Library. */
export function uploadCalls(deps: SourceDependencies, allowLoopback: AllowedLoopback) {
  const ask = onlineAsker(deps)
  const post = (upload: AssetUpload, path: string, json?: unknown) =>
    ask({
      method: 'POST',
      path: `/pages/${upload.pageId}/assets${path}`,
      json,
      what: addAction(upload),
      forbidden: FORBIDDEN,
    })

  /** Whether the online service was reached; whatever it answers, the reservation is gone. */
  function giveUp(pageId: string, assetId: string): Promise<boolean> {
    const path = `/pages/${pageId}/assets/${assetId}`
    return ask({ method: 'DELETE', path, what: 'delete the Asset', forbidden: FORBIDDEN }).then(
      () => true,
      () => false,
    )
  }

  function readLinks(body: unknown, { name, size }: MeasuredUpload): AssetLinks {
    const given = fieldsOf(fieldsOf(body).upload)
    if (!Array.isArray(given.parts)) throw cannotUse('no links to send the file with')
    const parts = readParts(given.parts, size, 'the file', cannotUse)
    const listUrl = isText(given.listUrl) ? given.listUrl : undefined
    for (const url of [...parts.map(part => part.url), listUrl]) {
      if (url !== undefined)
        safeLink(url, sentence('link to send {file} with', { file: name }), allowLoopback)
    }
    return { parts, listUrl }
  }

  return {
    giveUp,

    /** `makeRoom` runs when the Library is full, and says whether it freed anything. */
    async reserve(upload: MeasuredUpload, makeRoom?: () => Promise<boolean>) {
      const { type, size, savedFromPost } = upload
      const send = () => post(upload, '', { ...filingOf(upload), type, size, savedFromPost })
      const first = await send()
      const answer = isLibraryFull(first) && (await makeRoom?.()) ? await send() : first
      if (answer.status !== 201) throw reserveRefusal(answer, upload)
      const { assetId } = fieldsOf(answer.body)
      if (!isRecordId(assetId)) throw cannotUse('no id for the Asset')
      try {
        return { assetId, links: readLinks(answer.body, upload) }
      } catch (error) {
        await giveUp(upload.pageId, assetId)
        throw error
      }
    },

    /** `undefined` when the reservation is gone. With `'refile'` the Asset moves to where `upload` wants it. */
    async linksAgain(upload: MeasuredUpload, assetId: string, how?: 'refile') {
      const { status, body } = await post(upload, `/${assetId}/upload-links`, how && filingOf(upload))
      const { error, filedIn } = fieldsOf(body)
      if (status === 404 && error === 'folder_not_found') throw new LibraryCacheError(FOLDER_GONE, false)
      if (status === 404) return undefined
      if (status !== 200) throw onlineAnswered(status, addAction(upload))
      return { links: readLinks(body, upload), filedIn: readPlace(filedIn) }
    },

    finish: async (upload: AssetUpload, assetId: string, parts: readonly PartReceipt[]) =>
      (await post(upload, `/${assetId}/finish`, { parts })).status,

    /** `undefined` when a Folder of that name is there already. */
    async makeFolder(
      pageId: string,
      name: string,
      parentId?: string,
    ): Promise<{ readonly id: string } | undefined> {
      const what = sentence('make the {file} Folder in the Library', { file: name })
      const path = `/pages/${pageId}/folders`
      const { status, body } = await ask({
        method: 'POST',
        path,
        json: { name, parentId },
        what,
        forbidden: FORBIDDEN,
      })
      if (status === 409) return undefined
      if (status === 400 && parentId !== undefined) {
        throw new LibraryCacheError(
          sentence('Vellora could not make the {file} Folder where it was to go in the Library.', {
            file: name,
          }),
          true,
        )
      }
      if (status === 404) throw new LibraryCacheError('The Page is not there any more.', false)
      if (status !== 201) throw onlineAnswered(status, what)
      const { id } = fieldsOf(fieldsOf(body).folder)
      if (!isRecordId(id)) throw cannotUse('a Folder with no id')
      return { id }
    },
  }
}

/** The action, as it follows "could not". */
export function addAction({ name }: AssetUpload): Sentence {
  return sentence('add {file} to the Library', { file: name })
}

function filingOf({ folderId, name, description, filedByAgent }: AssetUpload) {
  return { folderId, name, description, filedByAgent }
}

function readPlace(value: unknown): AssetPlace | undefined {
  const { folderId, name } = fieldsOf(value)
  return isText(folderId) && isText(name) ? { folderId, name } : undefined
}

function reserveRefusal(answer: OnlineAnswered, upload: AssetUpload): LibraryCacheError {
  const { name } = upload
  if (isLibraryFull(answer)) return new LibraryCacheError(fullSentence(answer.body, name), false)
  if (answer.status === 404) return new LibraryCacheError(FOLDER_GONE, false)
  if (answer.status !== 413) return onlineAnswered(answer.status, addAction(upload))
  return new LibraryCacheError(
    sentence('The file "{name}" is too big to add. Files in the Library can be up to {size} GB.', {
      name,
      size: ASSET_MAX_BYTES / 1024 ** 3,
    }),
    false,
  )
}

function fullSentence(body: unknown, file: string): Sentence {
  const over = libraryOverRoomIn(body)
  if (over) {
    return sentences(
      sentenceBy(() => overRoomReason(over)),
      sentence('Vellora cannot add {file} until it fits. Delete files you no longer need from it.', { file }),
    )
  }
  const room = libraryRoomIn(body)
  return room
    ? sentence(
        "The Page's Library is full (it holds up to {room}), so Vellora cannot add {file}. Delete something from it first.",
        { file, room },
      )
    : sentence("The Page's Library is full, so Vellora cannot add {file}. Delete something from it first.", {
        file,
      })
}

function cannotUse(what: Wording): LibraryCacheError {
  return new LibraryCacheError(
    sentence('The online service sent {sent}, which Vellora cannot use to add to the Library.', {
      sent: asSentence(what),
    }),
    true,
  )
}
