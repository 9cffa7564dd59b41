/** People who work with the online service over HTTP, and what has to be on its disk of all that it answered as done. */
import { randomBytes, randomUUID } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { AREAS } from '@vellora/online-service/areas.ts'
import { openStore } from '@vellora/online-service/base/database.ts'
import { assets, folders } from '@vellora/online-service/domain/library.ts'
import { pages } from '@vellora/online-service/domain/pages.ts'
import { people } from '@vellora/online-service/domain/people/people.ts'
import { fieldsOf, recordsIn } from '@vellora/records/core/parsed.ts'
import { md5Of } from './made-files.ts'
import type { Random } from './torments.ts'

/**
 * The body is the parsed JSON object, or undefined where the text of the answer doesn't start with
 * a brace.
 */
type Answer = { readonly status: number; readonly body: unknown }
/** Returns `undefined` when the service went away before it answered. */
type Ask = (method: string, path: string, sent: unknown) => Promise<Answer | undefined>

/** What lies in the data folder of a service that has ended. */
type OnDisk = ReturnType<typeof readDisk>
/** Something that was answered as done. */
type Deed = { readonly what: string; readonly isThere: (disk: OnDisk) => boolean }

export type WorkingPerson = {
  /** Does one thing, and returns the status of the answer. */
  readonly work: () => Promise<number | undefined>
  /**
   * Gives a fresh array at each call, so a list taken earlier doesn't follow the work done since.
   */
  readonly deeds: () => readonly Deed[]
}

const FILE_BYTES = 1e6
/**
 * A request that takes longer than this is cut off and counts as unanswered, just as if the
 * service had gone away.
 */
const ANSWER_MS = 10_000
/** The older ones are deleted again, so that the disk fills up only when it shall. */
const MOST_FILES = 3

/**
 * Makes a Page and a Folder first, since the paths and bodies of the later works need their ids.
 * What follows is shared state: each work adds to `deeds`, or takes from it, as its answers come
 * in.
 */
export async function workingPerson(address: string, token: string, random: Random): Promise<WorkingPerson> {
  const deeds = new Set<Deed>()
  const files: { readonly path: string; readonly deed: Deed }[] = []
  const ask = asking(address, token)
  const page = { name: 'Work', colour: '#5b3fd9', timeZone: 'Europe/London' }
  const pageId = String(fieldsOf(fieldsOf((await ask('POST', '/pages', page))?.body).page).id)
  const folderId = String(fieldsOf(await makeFolder()).id)
  /** What the Page may be called: as was last answered, or as was asked since then without an answer. */
  let names = [page.name]
  // Reads `names` when the disk is checked, not now, so `rename` only has to replace the list and
  // this one deed stays right.
  deeds.add({ what: 'the name of a Page', isThere: disk => names.includes(disk.pageName(pageId) ?? '') })

  // Returns the deed so that `addFile` can keep it with the file, and `deleteFile` can take that
  // same object out of the set again.
  function done(what: string, isThere: Deed['isThere']): Deed {
    const deed = { what, isThere }
    deeds.add(deed)
    return deed
  }

  async function makeFolder() {
    const answer = await ask('POST', `/pages/${pageId}/folders`, { name: randomUUID(), parentId: null })
    const { id } = fieldsOf(fieldsOf(answer?.body).folder)
    // Only a 201 is a promise. A Folder that was asked for without an answer may be on the disk or
    // not, and neither counts as a loss.
    if (answer?.status === 201) done('a Folder', disk => disk.hasFolder(String(id)))
    return { id, status: answer?.status }
  }

  async function rename() {
    const name = randomUUID()
    // The new name is allowed before the request goes out, because the service may store it and
    // end before it answers.
    names = [...names, name]
    const answer = await ask('POST', `/pages/${pageId}/settings`, { name })
    // From ["Work"], an unanswered rename to A leaves ["Work", A]. If a rename to B is then
    // answered with 200, only [B] is left; if it is refused, B is taken out and ["Work", A] stays.
    if (answer) names = answer.status === 200 ? [name] : names.filter(other => other !== name)
    return answer?.status
  }

  async function signSomebodyUp() {
    const username = randomBytes(8).toString('hex')
    const email = `${username}@example.com`
    const answer = await ask('POST', '/users', { username, email, password: randomUUID() })
    // One answer stands for two things on the disk: the person's row and a mail to their address.
    // The deed is lost if either is absent.
    if (answer?.status === 202) done('a new person', disk => disk.hasPerson(username) && disk.hasMail(email))
    return answer?.status
  }

  async function addFile() {
    // The added 1 keeps the file from being empty when `random` gives 0.
    const bytes = randomBytes(1 + random(FILE_BYTES))
    const asset = { folderId, name: randomUUID(), type: 'audio', size: bytes.length }
    const reserved = await ask('POST', `/pages/${pageId}/assets`, asset)
    const { assetId, upload } = fieldsOf(reserved?.body)
    const [part] = recordsIn(fieldsOf(upload).parts)
    // Without a part there is nowhere to send the bytes: the reservation was refused or not
    // answered, so its own status is the result.
    if (!part) return reserved?.status
    const path = `/pages/${pageId}/assets/${assetId}`
    const sent = await ask('PUT', String(part.url), bytes)
    const parts = [{ partNumber: 1, etag: md5Of(bytes) }]
    // Finishing is asked for only after the bytes were taken with 200. Otherwise the answer to the
    // upload stands in for it, so its status is returned and no deed is noted.
    const finished = sent?.status === 200 ? await ask('POST', `${path}/finish`, { parts }) : sent
    if (finished?.status === 200) {
      // The deed keeps the sent bytes in memory, and compares their hash with that of the stored
      // file when the disk is checked.
      const deed = done('a file', disk => disk.md5Of(String(assetId)) === md5Of(bytes))
      files.push({ path, deed })
    }
    return finished?.status
  }

  async function deleteFile() {
    // The oldest file goes first. With three files held this adds a fourth instead; with four, the
    // first is deleted and three stay.
    const file = files.length > MOST_FILES ? files.shift() : undefined
    if (!file) return addFile()
    // Withdrawn before the request, since without an answer the file may be there or gone, and
    // neither may then be called lost. Only a 204 turns this into a promise that the asset is
    // gone.
    deeds.delete(file.deed)
    const answer = await ask('DELETE', file.path, undefined)
    const assetId = file.path.split('/').at(-1) ?? ''
    if (answer?.status === 204) {
      done('the end of a file', disk => !disk.hasAsset(assetId))
    } else if (answer) {
      // The service answered but did not delete, so the old promise holds again. The file goes to
      // the end of the queue, and others are tried before it.
      deeds.add(file.deed)
      files.push(file)
    }
    return answer?.status
  }

  const works = [async () => (await makeFolder()).status, rename, signSomebodyUp, addFile, deleteFile]
  return { work: async () => works[random(works.length)]?.(), deeds: () => [...deeds] }
}

/** Which of the things that were answered as done are not there. */
export function lostDeeds(dataFolder: string, workers: readonly WorkingPerson[]): readonly string[] {
  const disk = readDisk(dataFolder)
  // The checks read the open store, so they have to run before it is closed. What is returned
  // afterwards is only their descriptions.
  const lost = workers.flatMap(({ deeds }) => deeds()).filter(({ isThere }) => !isThere(disk))
  disk.close()
  return lost.map(({ what }) => what)
}

function readDisk(dataFolder: string) {
  const migrations = AREAS.flatMap(area => area.migrations ?? [])
  const store = openStore(join(dataFolder, 'service.sqlite'), migrations)
  const outbox = join(dataFolder, 'outbox')
  const mails = readdirSync(outbox).map(name => readFileSync(join(outbox, name), 'utf8'))
  const addresses = new Set(mails.map(mail => /^To: (.*)\r$/m.exec(mail)?.[1]))
  return {
    close: store.close,
    pageName: (id: string) => store.find(pages, { id })?.name,
    hasFolder: (id: string) => store.count(folders, { id }) > 0,
    hasPerson: (username: string) => store.count(people, { username }) > 0,
    hasMail: (email: string) => addresses.has(email),
    hasAsset: (id: string) => store.count(assets, { id }) > 0,
    // Goes from the asset's row to its file id, and from there to the bytes in the "files" folder.
    // Without a row or a file id it gives undefined, which equals no hash. The `md5Of` called
    // inside is the imported function, not this method.
    md5Of(id: string) {
      const fileId = store.find(assets, { id })?.fileId
      return fileId ? md5Of(readFileSync(join(dataFolder, 'files', fileId))) : undefined
    },
  }
}

function asking(address: string, token: string): Ask {
  return async (method, path, sent) => {
    const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' }
    // Bytes go out as they are and anything else as JSON. For undefined, `JSON.stringify` gives
    // undefined too, and the request below is then sent without a body, as for a DELETE.
    const body = sent instanceof Uint8Array ? Uint8Array.from(sent) : JSON.stringify(sent)
    try {
      // Made anew for each request. It also covers reading the text, so an answer that stops
      // halfway doesn't hold the worker up for good.
      const signal = AbortSignal.timeout(ANSWER_MS)
      // An absolute address in `path` wins over `address`, so the links for uploads pass through
      // here as well as plain paths.
      const answer = await fetch(new URL(path, address), { method, headers, signal, ...(body && { body }) })
      const text = await answer.text()
      return { status: answer.status, body: text.startsWith('{') ? JSON.parse(text) : undefined }
    } catch {
      // A refused connection, a timeout and JSON that breaks off all end here, and callers treat
      // each as no answer.
      return undefined
    }
  }
}
