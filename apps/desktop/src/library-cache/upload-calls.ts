/*
 * Puts the steps of a Library upload to the online service and checks what comes back before other
 * code uses it. A reservation gives an Asset id and signed links, which can be asked for again
 * until the upload is finished or given up. Statuses that callers must act on come back as values,
 * while the rest become errors worded for a person. Links pass the same checks whether they are
 * new or renewed.
 */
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
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { type OnlineCall, onlineCalls } from '../session/online-calls.ts'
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
  const { send } = onlineCalls(deps, { forbidden: FORBIDDEN })
  // `call` is spread last, so a caller can replace the wording or add its own statuses.
  const post = (upload: AssetUpload, path: string, call: Partial<OnlineCall>) =>
    send({
      method: 'POST',
      path: `/pages/${upload.pageId}/assets${path}`,
      what: addAction(upload),
      ...call,
    })

  /** Whether the online service was reached; whatever it answers, the reservation is gone. */
  function giveUp(pageId: string, assetId: string): Promise<boolean> {
    // Both outcomes become a boolean, so a caller in the middle of handling another error can
    // await this and still throw its own. On false, `forget` keeps the note for another attempt.
    const path = `/pages/${pageId}/assets/${assetId}`
    return send({ method: 'DELETE', path, what: 'delete the Asset', reads: () => true }).then(
      () => true,
      () => false,
    )
  }

  function readLinks(body: unknown, { name, size }: MeasuredUpload): AssetLinks {
    const given = fieldsOf(fieldsOf(body).upload)
    if (!Array.isArray(given.parts)) throw cannotUse('no links to send the file with')
    // The sizes must add up to the size measured at the start, so a renewed answer is held to the
    // same file as the first.
    const parts = readParts(given.parts, size, 'the file', cannotUse)
    // A missing list address is allowed: the upload still works, but stored parts cannot be
    // compared.
    const listUrl = isText(given.listUrl) ? given.listUrl : undefined
    // The list address is requested like the part addresses, so it has to pass the same check.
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
      const { name, type, size, savedFromPost } = upload
      // Kept as a function because a full Library may call for the same request twice.
      const ask = () =>
        post(upload, '', {
          json: { ...filingOf(upload), type, size, savedFromPost },
          success: [201],
          reads: ['413 library_full'],
          refusals: { 404: FOLDER_GONE, 413: tooBig(name) },
        })
      const first = await ask()
      // Asks again at most once, and only if `makeRoom` says that it freed something. Without
      // `makeRoom`, or when it returns false, the first answer stands.
      const answer = isLibraryFull(first) && (await makeRoom?.()) ? await ask() : first
      // Covers a second full answer as well. It is not retryable, since waiting frees no room.
      if (isLibraryFull(answer)) throw new LibraryCacheError(fullSentence(answer.body, name), false)
      const { assetId } = fieldsOf(answer.body)
      if (!isRecordId(assetId)) throw cannotUse('no id for the Asset')
      // The reservation exists by now, but the caller has not learned its id. If the links are
      // unusable, this is the last place that can withdraw it.
      try {
        return { assetId, links: readLinks(answer.body, upload) }
      } catch (error) {
        await giveUp(upload.pageId, assetId)
        throw error
      }
    },

    /** `undefined` when the reservation is gone. With `'refile'` the Asset moves to where `upload` wants it. */
    async linksAgain(upload: MeasuredUpload, assetId: string, how?: 'refile') {
      // Without `'refile'` no filing is sent, so renewing links in the middle of an upload does
      // not ask for a move.
      const { status, body } = await post(upload, `/${assetId}/upload-links`, {
        json: how && filingOf(upload),
        reads: [404],
      })
      const { error, filedIn } = fieldsOf(body)
      // Must come before the plain 404. A missing Folder would otherwise pass for a lost
      // reservation, and the caller would drop its note and reserve again for a Folder that is
      // gone.
      if (error === 'folder_not_found' && status === 404) throw new LibraryCacheError(FOLDER_GONE, false)
      if (status === 404) return undefined
      return { links: readLinks(body, upload), filedIn: readPlace(filedIn) }
    },

    /** Answers 200 once the Asset is there, and otherwise how it fell short. */
    finish: async (upload: AssetUpload, assetId: string, parts: readonly PartReceipt[]) =>
      (await post(upload, `/${assetId}/finish`, { json: { parts }, reads: [404, 409, 422] })).status,

    /** `undefined` when a Folder of that name is there already. */
    async makeFolder(
      pageId: string,
      name: string,
      parentId?: string,
    ): Promise<{ readonly id: string } | undefined> {
      const form = 'Vellora could not make the {file} Folder where it was to go in the Library.'
      const { status, body } = await send({
        method: 'POST',
        path: `/pages/${pageId}/folders`,
        json: { name, parentId },
        what: sentence('make the {file} Folder in the Library', { file: name }),
        success: [201],
        reads: [409],
        refusals: {
          // Only a Folder with a parent has a place that can be wrong. At the top this gives no
          // wording of its own.
          400: () =>
            parentId === undefined ? undefined : new LibraryCacheError(sentence(form, { file: name }), true),
          404: 'The Page is not there any more.',
        },
      })
      // A taken name is an ordinary outcome here, which the caller can tell from a failure.
      if (status === 409) return undefined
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

/**
 * Shared by `reserve` and the refiling in `linksAgain`, so that both file an Asset by the same
 * fields.
 */
function filingOf({ folderId, name, description, filedByAgent }: AssetUpload) {
  return { folderId, name, description, filedByAgent }
}

function readPlace(value: unknown): AssetPlace | undefined {
  // Takes both fields or neither: half a place would mix the old Folder with a new name in the
  // caller's note.
  const { folderId, name } = fieldsOf(value)
  return isText(folderId) && isText(name) ? { folderId, name } : undefined
}

function tooBig(name: string): Sentence {
  // Counts a GB as 1024 ** 3 bytes, so a limit of 2,147,483,648 bytes would read as 2.
  return sentence('The file "{name}" is too big to add. Files in the Library can be up to {size} GB.', {
    name,
    size: ASSET_MAX_BYTES / 1024 ** 3,
  })
}

function fullSentence(body: unknown, file: string): Sentence {
  // Being over its storage is looked for first, since it needs different advice from being full.
  // After that the sentence names the room if the answer gives it, and does without if not.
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

/**
 * Also handed to `readParts`, so that bad parts are worded as a failure to add to the Library. It
 * is retryable, as another request may bring a usable answer.
 */
function cannotUse(what: Wording): LibraryCacheError {
  return new LibraryCacheError(
    sentence('The online service sent {sent}, which Vellora cannot use to add to the Library.', {
      sent: asSentence(what),
    }),
    true,
  )
}
