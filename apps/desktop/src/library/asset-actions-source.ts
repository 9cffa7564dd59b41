/*
 * Turns what a person does to Assets and Folders in a Library into calls to the online service,
 * and its refusals into sentences that person can read. Each action builds a path, sends one
 * request and reads from the answer only what its caller needs. Refusals come from tables by
 * status and error code: one for Assets is given to all calls, and Folder actions add their own.
 * Where a refusal depends on details in the body, a function picks the sentence.
 */
import { fieldsOf, isString, isText, recordsIn } from '@vellora/records/core/parsed.ts'
import { asSentence, sentence, sentenceBy, type Wording } from '@vellora/records/core/sentence.ts'
import { ASSET_GONE, assetEditProblemText } from '@vellora/records/library/library-edit.ts'
import { describeOverRoom } from '@vellora/records/library/library-room.ts'
import { FOLDER_GONE, folderPlaceProblemText } from '@vellora/records/library/library-tree.ts'
import { libraryOverRoomIn, libraryRoomIn } from '../library-cache/library-full.ts'
import { onlineAnswered } from '../session/failure-sentences.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import type { SourceDependencies } from '../session/online-asker.ts'
import { type OnlineCall, onlineCalls, type Refusals } from '../session/online-calls.ts'
import type { OnlineAnswered } from '../session/online-service.ts'

type CopiedTo = { readonly pageName: string; readonly folderName: string }

/** A `parentId` of null is the top of the Library. */
export type AssetActionsSource = {
  readonly move: (pageId: string, assetId: string, folderId: string) => Promise<void>
  readonly rename: (pageId: string, assetId: string, name: string) => Promise<void>
  readonly copy: (pageId: string, assetId: string, toPageId: string) => Promise<CopiedTo>
  /** Returns the copy's id. A `name` of null keeps the Asset's. */
  readonly paste: (
    pageId: string,
    assetId: string,
    toPageId: string,
    folderId: string,
    name: string | null,
  ) => Promise<string>
  readonly remove: (pageId: string, assetId: string) => Promise<void>
  readonly makeFolder: (pageId: string, name: string, parentId: string | null) => Promise<string>
  readonly moveFolder: (pageId: string, folderId: string, parentId: string | null) => Promise<void>
  readonly renameFolder: (pageId: string, folderId: string, name: string) => Promise<void>
  /** Refused when the Folder holds anything besides `holds`, the ids of its Folders and Assets. */
  readonly removeFolder: (pageId: string, folderId: string, holds: readonly string[]) => Promise<void>
}

export const BAD_FOLDER_NAME = "A Folder's name can't be empty, longer than 60 characters, or hold a slash."

const NOT_AN_EDITOR = 'Only an Editor or a Manager of the Page can change its Library'
const NOT_AN_EDITOR_OF_BOTH =
  'Only an Editor or a Manager of both Pages can copy an Asset from one Library to the other'
/**
 * Used for both copying and pasting, which may take far longer than a change of name or place.
 */
const COPY_TIMEOUT_MS = 15 * 60_000

/**
 * Spread into the tables below so that a missing target Folder reads the same in each. The code in
 * the key tells it from a plain 404, which means that the thing acted on is gone.
 */
const FOLDER_NOT_FOUND = { '404 folder_not_found': 'That Folder is not there any more.' }

const ASSET_REFUSALS: Refusals = {
  '400 invalid': body => {
    // A body without a readable problem gives `undefined`, so this entry adds no sentence of its
    // own.
    const problem = firstProblem(body)
    return problem && assetEditProblemText(problem)
  },
  404: ASSET_GONE,
  ...FOLDER_NOT_FOUND,
  '413 library_full': noRoomForCopy,
}

/** What only a Folder's name or place can meet. */
const PLACE_REFUSALS: Refusals = {
  // The status alone does not say whether the name or the place is at fault, so `folderRefusal`
  // looks into the body, here and for 409.
  400: (_, answer) => folderRefusal(answer),
  404: FOLDER_GONE,
  ...FOLDER_NOT_FOUND,
  409: (_, answer) => folderRefusal(answer),
}

/**
 * Of these refusals only `filing` is built as a retryable error, because it passes by itself once
 * the files are in.
 */
const FOLDER_DELETE_REFUSALS: Refusals = {
  404: FOLDER_GONE,
  ...FOLDER_NOT_FOUND,
  '409 brand': 'The Brand folder is never deleted: every Pipeline uses it.',
  '409 holds_more':
    'Someone has put more into that Folder meanwhile, so it was not deleted. Look at what is in it first.',
  '409 filing': () =>
    new LibraryCacheError('Files are still being added to that Folder. Delete it once they are in.', true),
}

export function onlineAssetActions(deps: SourceDependencies): AssetActionsSource {
  const online = onlineCalls(deps, { forbidden: NOT_AN_EDITOR, refusals: ASSET_REFUSALS })
  // Gives only the fields of the body. Calls that expect a 204 use `online.send` directly, as they
  // have nothing to read.
  const post = async (call: Omit<OnlineCall, 'method'>) =>
    fieldsOf((await online.send({ method: 'POST', ...call })).body)

  const asset = (pageId: string, assetId: string) => `/pages/${pageId}/assets/${assetId}`
  const folder = (pageId: string, folderId: string) => `/pages/${pageId}/folders/${folderId}`
  // Spread first into both copying calls, so what follows can replace it.
  const copying = { success: [201], timeoutMs: COPY_TIMEOUT_MS }

  return {
    async move(pageId, assetId, folderId) {
      await post({ path: `${asset(pageId, assetId)}/move`, json: { folderId }, what: 'move the Asset' })
    },
    async rename(pageId, assetId, name) {
      await post({ path: `${asset(pageId, assetId)}/rename`, json: { name }, what: 'rename the Asset' })
    },
    async copy(pageId, assetId, toPageId) {
      // The answer must be 201 and name both the Page and the Folder, which the caller can show as
      // the place where the copy went.
      const copied = await post({
        ...copying,
        path: `${asset(pageId, assetId)}/copy`,
        json: { toPageId },
        what: 'copy the Asset',
        forbidden: NOT_AN_EDITOR_OF_BOTH,
        refusals: {
          404: 'That Asset, or the Page it was to be copied to, is not there any more.',
          ...FOLDER_NOT_FOUND,
        },
      })
      const { pageName } = copied
      const { name: folderName } = fieldsOf(copied.folder)
      // By this point the copy exists. The error below is therefore not retryable: trying again
      // would make a second copy.
      if (isString(pageName) && isString(folderName)) return { pageName, folderName }
      throw new LibraryCacheError(
        "The copy was made, but the online service's answer could not be read. Look in the other Page's Library.",
        false,
      )
    },
    async paste(pageId, assetId, toPageId, folderId, name) {
      // For a `name` of null the spread of `false` adds nothing, so the request carries only
      // `toPageId` and `folderId`. Pasting within one Page needs rights in that Page alone, hence
      // the choice of wording.
      const pasted = await post({
        ...copying,
        path: `${asset(pageId, assetId)}/copy`,
        json: { toPageId, folderId, ...(name !== null && { name }) },
        what: 'paste the Asset',
        forbidden: toPageId === pageId ? NOT_AN_EDITOR : NOT_AN_EDITOR_OF_BOTH,
      })
      const { id } = fieldsOf(pasted.asset)
      // As in `copy`, the Asset has been made even when its id cannot be read, so the error sends
      // the person to look instead of trying again.
      if (isText(id)) return id
      throw new LibraryCacheError(
        "The copy was made, but the online service's answer could not be read. Look in the Folder you pasted into.",
        false,
      )
    },
    async remove(pageId, assetId) {
      const path = asset(pageId, assetId)
      await online.send({ method: 'DELETE', path, success: [204], what: 'delete the Asset' })
    },
    async makeFolder(pageId, name, parentId) {
      // Held in a constant because the request and the failure for a missing id name the same
      // action.
      const what = 'make the Folder'
      // The 404 comes after the spread so that it replaces the one in `PLACE_REFUSALS`: what is
      // missing here is the Page, as the Folder does not exist yet.
      const made = await post({
        path: `/pages/${pageId}/folders`,
        json: { name, parentId },
        success: [201],
        what,
        refusals: { ...PLACE_REFUSALS, 404: 'The Page is not there any more.' },
      })
      const { id } = fieldsOf(made.folder)
      if (isText(id)) return id
      throw onlineAnswered(201, what)
    },
    async moveFolder(pageId, folderId, parentId) {
      // A `parentId` of null is sent as it is, since it stands for the top of the Library.
      await post({
        path: `${folder(pageId, folderId)}/move`,
        json: { parentId },
        what: 'move the Folder',
        refusals: PLACE_REFUSALS,
      })
    },
    async renameFolder(pageId, folderId, name) {
      await post({
        path: `${folder(pageId, folderId)}/rename`,
        json: { name },
        what: 'rename the Folder',
        refusals: PLACE_REFUSALS,
      })
    },
    async removeFolder(pageId, folderId, holds) {
      // Sends the ids the caller knows of, so that the service can answer `holds_more` if
      // something else was put there meanwhile. That keeps a person from deleting files they have
      // not seen.
      await online.send({
        method: 'DELETE',
        path: folder(pageId, folderId),
        json: { holds },
        success: [204],
        what: 'delete the Folder',
        refusals: FOLDER_DELETE_REFUSALS,
      })
    },
  }
}

/** The refusals that only a Folder's name or place can meet. */
export function folderRefusal({ status, body }: OnlineAnswered): LibraryCacheError | undefined {
  // A 409 with another error falls through to `undefined`, since problems are read only from a
  // 400.
  if (status === 409 && fieldsOf(body).error === 'name_taken')
    return refused(sentenceBy(() => folderPlaceProblemText('name_taken')))
  const problem = status === 400 ? firstProblem(body) : undefined
  // A wrong place is worded by its rule, such as one for depth or for a Folder put into itself
  // would be, while a wrong name gets one sentence that covers its rules together.
  if (problem?.field === 'parentId') return refused(sentenceBy(() => folderPlaceProblemText(problem.rule)))
  return problem?.field === 'name' ? refused(BAD_FOLDER_NAME) : undefined
}

function noRoomForCopy(body: unknown): Wording {
  // Tries the most telling answer first: how far the Library is over, then how much it holds, then
  // only that it is full.
  const over = libraryOverRoomIn(body)
  if (over) {
    const form = "That Page's Library is over its storage: it {over}, so it takes no copy until it fits."
    return sentence(form, { over: asSentence(sentenceBy(() => describeOverRoom(over))) })
  }
  const room = libraryRoomIn(body)
  return room
    ? sentence("That Page's Library is full ({room}), so it has no storage left for the copy.", { room })
    : "That Page's Library is full, so it has no storage left for the copy."
}

function firstProblem(body: unknown) {
  // Only the first problem counts, even if the body lists several. An empty list, or an entry
  // without text in both fields, gives `undefined`.
  const { field, rule } = fieldsOf(recordsIn(fieldsOf(body).problems)[0])
  return isString(field) && isString(rule) ? { field, rule } : undefined
}

/**
 * Passes `undefined` on, so a rule without a sentence does not become an empty error. What it does
 * build is not retryable, as the same name or place would be refused again.
 */
function refused(wording: Wording | undefined): LibraryCacheError | undefined {
  return wording === undefined ? undefined : new LibraryCacheError(wording, false)
}
