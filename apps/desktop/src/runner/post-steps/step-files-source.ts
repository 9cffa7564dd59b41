/*
 * Sends the files of a Post's steps to online storage, lists what is kept there and downloads it
 * again. A send goes in rounds: the online service gives upload links, the files' parts go to
 * storage, and a finish call names the parts that went. Calls to the service go through `online`,
 * while the injected `fetch` carries the file bytes to and from signed addresses. What the service
 * answers is checked before it is used, and an answer that does not fit becomes a
 * `LibraryCacheError` with a sentence for the person at the computer.
 */
import { createWriteStream } from 'node:fs'
import { mkdir, stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { fieldsOf, isNumber, isRecord, isString, isText } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import { asSentence, sentence, sentences, type Wording } from '@vellora/records/core/sentence.ts'
import { type Read, readerOf } from '@vellora/records/core/shape.ts'
import { readAsVersionVideo, STEP_FILES_AT_ONCE, type StepFile } from '@vellora/records/making/step-files.ts'
import { hasCode } from '../../base/error-code.ts'
import { discard, moveOver } from '../../files/move-and-remove.ts'
import {
  type AllowedLoopback,
  readPartLinks,
  safeLink,
  type UploadLinks,
} from '../../library-cache/part-links.ts'
import { DEFAULT_PART_TIMEOUT_MS } from '../../library-cache/send-part.ts'
import { fileSender } from '../../post-upload/file-sender.ts'
import { DESTINATION } from '../../post-upload/post-upload.ts'
import { describeFailure } from '../../session/describe-failure.ts'
import {
  couldNotReach,
  retryCanHelp,
  troubleError,
  troubleSentence,
} from '../../session/failure-sentences.ts'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import type { SourceDependencies } from '../../session/online-asker.ts'
import { onlineCalls } from '../../session/online-calls.ts'
import type { OnlineAnswered } from '../../session/online-service.ts'
import { versionPath } from '../../session/version-path.ts'
import { inPostFolder } from '../run-step.ts'
import { stepRoute, stepRouteRefusal } from './step-route.ts'

/** The whole download of one file. */
const DEFAULT_DOWNLOAD_TIMEOUT_MS = 30 * 60_000

const STORAGE = "the online service's storage"
/**
 * Spread into both service calls of a round. The words have to read on after "tried to", because
 * `stepRouteRefusal` builds its detail that way.
 */
const KEEP = stepRoute("keep the files of the Post's steps online")
const FIND = stepRoute("find the files of the Post's steps kept online")

/** A file that a step left online, and the signed address that gives it. */
const readListed = readerOf({
  step: isString,
  path: isString,
  size: isNumber,
  url: isString,
  expiresAt: isString,
})
/**
 * Derived from the reader, so the type cannot come to promise a field that is not checked.
 */
export type ListedStepFile = Read<typeof readListed>

export type StepFilesDependencies = SourceDependencies & {
  /** For the storage. */
  readonly fetch?: typeof fetch | undefined
  readonly partTimeoutMs?: number
  /**
   * Limits the answer and its body together, not the wait for the first byte alone.
   */
  readonly downloadTimeoutMs?: number
  readonly allowLoopback?: AllowedLoopback
}

export type StepFilesToSend = {
  readonly postId: string
  readonly version: number
  readonly stepId: string
  readonly postFolder: string
  /**
   * Paths count from `postFolder`. Each size must still be the size on disk when the file's turn
   * comes, or the send stops.
   */
  readonly files: readonly StepFile[]
  /** It is the one file that the Post goes out as. */
  readonly asVersionVideo?: boolean
  readonly signal?: AbortSignal | undefined
}

/** The files of a Post's steps, kept online for whoever carries the Post on. */
export type StepFilesSource = {
  /**
   * Rounds are finished one by one, so a failure in the third leaves the first two finished
   * online.
   */
  readonly send: (files: StepFilesToSend) => Promise<void>
  readonly list: (postId: string, version: number) => Promise<readonly ListedStepFile[]>
  /** Puts the whole file at its path, or leaves what is there. */
  readonly download: (
    file: Pick<ListedStepFile, 'path' | 'size' | 'url'>,
    to: string,
    signal?: AbortSignal,
  ) => Promise<void>
}

/**
 * What is not taken out by name here goes on to `onlineCalls`. The `fetch` is held back from it,
 * so a caller can replace the way to storage alone.
 */
export function onlineStepFiles({
  fetch = globalThis.fetch,
  partTimeoutMs = DEFAULT_PART_TIMEOUT_MS,
  downloadTimeoutMs = DEFAULT_DOWNLOAD_TIMEOUT_MS,
  allowLoopback = false,
  ...dependencies
}: StepFilesDependencies): StepFilesSource {
  const online = onlineCalls(dependencies)
  const sendFile = fileSender({ fetch, partTimeoutMs, destination: DESTINATION })

  async function sendRound(
    base: string,
    files: readonly StepFile[],
    { postFolder, asVersionVideo, signal }: StepFilesToSend,
  ) {
    // Only path and size are told, whatever else a file entry holds, and the video flag is left
    // out unless it is set.
    const json = {
      files: files.map(({ path, size }) => ({ path, size })),
      ...(asVersionVideo && { asVersionVideo }),
    }
    const { body } = await online.send({ method: 'POST', path: `${base}/upload-links`, json, ...KEEP })
    // The links of the whole round are read before the first byte goes out. If the third file has
    // none, the first is not sent either.
    const linked = files.map(file => ({ ...file, links: linksFor(file, body, allowLoopback) }))
    const sent = []
    for (const { path, size, links } of linked) {
      const place = inPostFolder(postFolder, path)
      const name = `the Post's file ${path}`
      // Checked right before sending rather than for the round at once, as a file may change while
      // those before it are on their way.
      await checkSize(place, path, size)
      sent.push({ path, parts: await sendFile({ path: place, name, links, signal }) })
    }
    await online.send({
      method: 'POST',
      path: `${base}/finish`,
      json: { files: sent },
      ...KEEP,
      // Stands after the spread so that it replaces KEEP's own `otherwise`. Refusals about an
      // upload then name the file, and the rest still end in `stepRouteRefusal`.
      otherwise: (_, answer) => finishRefusal(answer),
    })
  }

  /** Writes what comes to a path of its own. */
  async function fetchTo(part: string, url: URL, path: string, signal: AbortSignal | undefined) {
    const what = sentence('download {file}', { file: path })
    // Started before the request, and the same signal stays on while the body is read.
    const timeout = AbortSignal.timeout(downloadTimeoutMs)
    // A redirect would lead to an address that `safeLink` has not looked at, so it counts as a
    // failure.
    const response = await fetch(url, {
      redirect: 'error',
      signal: signal ? AbortSignal.any([signal, timeout]) : timeout,
    }).catch((error: unknown) => {
      // A caller who stopped the download gets their own reason back. A timeout passes this line
      // and is told as storage that could not be reached.
      signal?.throwIfAborted()
      throw couldNotReach(what, describeFailure(error), STORAGE)
    })
    // Even another success, such as 206 with part of the file, is refused. Cancelling the body
    // lets go of the connection, as nobody will read it.
    if (response.status !== 200 || !response.body) {
      await response.body?.cancel()
      const { status } = response
      const who = DESTINATION.storage
      throw troubleError({
        sentence: troubleSentence(who, status),
        who,
        status,
        what,
        retryable: true,
        tryAgainHelps: retryCanHelp(status),
      })
    }
    // Resolves once the file is written to its end, so the size can be read afterwards. A timeout
    // halfway lands here too, and is told as a download that broke off.
    await pipeline(response.body, createWriteStream(part)).catch((error: unknown) => {
      signal?.throwIfAborted()
      const detail = describeFailure(error)
      if (hasCode(error, 'ENOSPC')) {
        const form =
          "There is no room left on this computer's disk for {path}. Free some space, then try again."
        throw new LibraryCacheError(sentence(form, { path }), false, { detail, tryAgainHelps: true })
      }
      throw new LibraryCacheError(
        sentence('Vellora could not download {path} from {storage}. The download broke off. Try again.', {
          path,
          storage: asSentence(STORAGE),
        }),
        true,
        { detail },
      )
    })
  }

  return {
    async send(sending) {
      const { postId, version, stepId, files, asVersionVideo, signal } = sending
      const versionBase = versionPath(postId, version)
      // Checked before any call, since the id becomes a piece of the route's path.
      if (!isRecordId(stepId)) {
        throw new LibraryCacheError(
          'A step of the Recipe has an id the online service would not take, so its files are not kept online.',
          false,
        )
      }
      // Judged over the whole list before the first round, so a list that does not fit sends
      // nothing.
      const asVideo = readAsVersionVideo(asVersionVideo, files)
      if (!asVideo.ok) {
        const why = sentences(...asVideo.problems)
        throw new LibraryCacheError(
          sentence("Vellora cannot send the Post's video as the Version's: {why}", { why }),
          false,
        )
      }
      // With a limit of 4, ten files would go as 4, 4 and 2. An empty list makes no round and no
      // call.
      for (let start = 0; start < files.length; start += STEP_FILES_AT_ONCE) {
        signal?.throwIfAborted()
        const round = files.slice(start, start + STEP_FILES_AT_ONCE)
        await sendRound(`${versionBase}/steps/${stepId}/files`, round, sending)
      }
    },

    async list(postId, version) {
      // The spread keeps FIND's reading of a 403, while the 404 gets a sentence about finding
      // files. The shared one speaks of results that are not kept.
      const { body } = await online.send({
        method: 'GET',
        path: `${versionPath(postId, version)}/files`,
        ...FIND,
        refusals: {
          ...FIND.refusals,
          404: 'The Post is not there any more, so the files of its steps cannot be found.',
        },
      })
      const { files } = fieldsOf(body)
      if (!Array.isArray(files)) throw useless("something that is not the list of the Post's files")
      // One entry that does not fit fails the whole list, so nobody takes a shortened list for a
      // full one.
      return Array.from(files, readListedFile)
    },

    async download({ path, size, url }, to, signal) {
      // Comes first, so a link that is refused leaves no folder or file behind.
      const address = safeLink(url, sentence('link to download {file}', { file: path }), allowLoopback)
      const part = `${to}.part`
      await mkdir(dirname(to), { recursive: true })
      try {
        await fetchTo(part, address, path, signal)
        // A body can end without an error and still be wrong: 900 bytes for a listed 1000 stop
        // here, before anything at `to` is touched.
        const came = (await stat(part)).size
        if (came !== size) {
          throw new LibraryCacheError(
            sentence('{path} came from {storage} as {came} bytes, not the {size} it should be.', {
              path,
              storage: asSentence(STORAGE),
              came,
              size,
            }),
            true,
            { tryAgainHelps: false },
          )
        }
        await moveOver(part, to)
      } finally {
        // Runs after success as well, when the part has already been moved, so it has to bear a
        // path with nothing there.
        await discard(part)
      }
    },
  }
}

function useless(what: Wording): LibraryCacheError {
  return new LibraryCacheError(
    sentence("The online service sent {what}, which Vellora cannot use to keep the Post's files.", {
      what: asSentence(what),
    }),
    true,
  )
}

/**
 * Finds a file's links by its path, so the service may answer in another order than it was asked.
 * The size is the one found here, not one from the answer.
 */
function linksFor({ path, size }: StepFile, body: unknown, allowLoopback: AllowedLoopback): UploadLinks {
  const { files } = fieldsOf(body)
  const entry = Array.isArray(files) ? files.find(file => isRecord(file) && file.path === path) : undefined
  if (entry === undefined) throw useless(sentence('no links for {name}', { name: path }))
  return readPartLinks(entry, size, sentence("the Post's file {path}", { path }), allowLoopback)
}

/**
 * The links were asked for with the earlier size. A file listed with 2048 bytes that now has 2050
 * no longer fits them.
 */
async function checkSize(place: string, path: string, size: number): Promise<void> {
  const found = await stat(place).catch((error: unknown) => {
    const form = "Vellora could not read the Post's file {path} to send it: {problem}"
    throw new LibraryCacheError(sentence(form, { path, problem: describeFailure(error) }), false)
  })
  if (found.size === size) return
  throw new LibraryCacheError(
    sentence("The Post's file {path} changed while Vellora was getting ready to send it.", { path }),
    true,
  )
}

/**
 * Words the refusals that only a finish call can be told of. The body is unknown data, so without
 * a readable path the sentence says "a file".
 */
function finishRefusal(answer: OnlineAnswered): LibraryCacheError {
  const { error, path } = fieldsOf(answer.body)
  const file = isText(path) ? path : 'a file'
  switch (error) {
    case 'upload_incomplete':
      return new LibraryCacheError(
        sentence(
          "The online service did not find the whole of {file} in storage, so the step's files are not kept online yet.",
          { file },
        ),
        true,
      )
    case 'no_upload':
      return new LibraryCacheError(
        sentence('The online service has no upload begun for {file}.', { file }),
        true,
      )
    case 'size_mismatch':
      return new LibraryCacheError(
        sentence(
          "{file} in the online service's storage is not the size Vellora sent it as, so it was thrown away.",
          { file },
        ),
        true,
      )
    default:
      return stepRouteRefusal(answer, KEEP.what)
  }
}

function readListedFile(value: unknown): ListedStepFile {
  const file = readListed(value)
  if (!file) throw useless('a file that is not described')
  return file
}
