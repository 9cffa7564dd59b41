import { readFile } from 'node:fs/promises'
import { isRecord } from '@vellora/records/core/parsed.ts'
import { asSentence, type Sentence, sentence } from '@vellora/records/core/sentence.ts'
import type { PaidJob } from '@vellora/records/making/journal/journal-entry.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import {
  readStepFiles,
  type StepFile,
  stepFileRoots,
  stepSidecarPaths,
} from '@vellora/records/making/step-files.ts'
import { stepsWithOrders } from '@vellora/records/making/step-orders.ts'
import {
  earlierCostsOf,
  type StepResult,
  type StepText,
  stepResultOf,
  stepWritesText,
} from '@vellora/records/making/step-results.ts'
import { stepResultIsSaved } from '@vellora/records/making/step-size.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { versionVideoPath } from '@vellora/records/steps/upload-step.ts'
import { type Clock, systemClock } from '../base/clock.ts'
import { PermanentStepFailure } from '../base/permanent-step-failure.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import { wordingOf } from '../base/worded-error.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { LibraryCacheError } from '../session/library-cache-error.ts'
import { readJournal } from './journal-file.ts'
import type { PostStepsSource } from './post-steps/post-steps-source.ts'
import { scanStepFiles } from './post-steps/step-files.ts'
import type { ListedStepFile, StepFilesSource } from './post-steps/step-files-source.ts'
import { inPostFolder } from './run-step.ts'
import type { RunWatcher, StepEnd } from './run-types.ts'
import { OrderHeldBack } from './step-failures.ts'

/** A purchase may take many minutes, in which nothing else is sent. */
const ORDER_RETRY_MS = 20_000
/** The waits before the online service is asked again whether an order may go out. */
const ASK_TO_ORDER_AGAIN_MS = [2000, 10_000]
/** How long an order waits for files of earlier steps, which their storage may not take now. */
const FILES_BEFORE_ORDER_MS = 5000

const NOT_ASKED =
  'Vellora could not ask the online service whether this Post is still made on this computer, so it ordered nothing.'

/** Why a result is not kept online. One that is `retryable` is sent again when the next step ends. */
export type NotSaved = {
  readonly message: string
  readonly retryable: boolean
  /** For the log. */
  readonly detail: string
}

export type StepResultsDeps = {
  readonly steps: Pick<PostStepsSource, 'save' | 'forgetFrom' | 'answer'>
  readonly postId: string
  readonly version: number
  /** Called once for each trouble. */
  readonly onNotSaved?: (notice: NotSaved) => void
  /** The Post's folder was empty, and nothing is to be forgotten online for that. */
  readonly startsEmpty?: boolean
  readonly files?: {
    readonly service: Pick<StepFilesSource, 'send' | 'list'>
    readonly steps: readonly Step[]
  }
  readonly signal?: AbortSignal
  readonly clock?: Pick<Clock, 'wait'>
}

export type StepResultsWatcher = Required<RunWatcher> & {
  /** For a Post that was taken over: hands on what this Computer's last order became. Never throws. */
  readonly handOnAnswer: () => Promise<void>
}

type Waiting = { readonly end: StepEnd; sent?: readonly StepFile[] }

/** Keeps the results of a run's steps online, in their order. What cannot be sent now waits for the next event. */
export function stepResultsWatcher({
  steps,
  postId,
  version,
  onNotSaved,
  startsEmpty = false,
  files,
  signal,
  clock = systemClock,
}: StepResultsDeps): StepResultsWatcher {
  const waiting = new Map<number, Waiting>()
  /** The kept files of steps with a cover, which a later step may draw anew. */
  const withCover = new Map<number, { readonly end: StepEnd; readonly files: readonly StepFile[] }>()
  const reported = new Set<string>()
  const inTurn = createSerialQueue()
  let toForgetFrom: number | undefined
  let isUntouched = startsEmpty
  /** The order that went out last, and what it became. */
  let lastOrder: { readonly stepId: string; readonly at: string; jobs?: readonly PaidJob[] } | undefined
  /** Ends the tries to send what the step under way has ordered. */
  let ordering = new AbortController()
  /** Cuts the sending of files off, for an order that waits behind it. */
  let filesFirst = new AbortController()
  let storedFiles: Promise<readonly ListedStepFile[] | undefined> | undefined

  /** Returns whether sending it again may help. */
  function reportNotSaved(error: unknown): boolean {
    const detail = describeFailure(error)
    const notice =
      error instanceof LibraryCacheError
        ? { message: error.message, retryable: error.retryable, detail }
        : { message: detail, retryable: false, detail }
    if (!reported.has(notice.message)) {
      reported.add(notice.message)
      try {
        onNotSaved?.(notice)
      } catch {
        // The making goes on.
      }
    }
    return notice.retryable
  }

  /** Throws what may pass. */
  async function forgetOnline(): Promise<void> {
    if (toForgetFrom === undefined) return
    const from = toForgetFrom
    toForgetFrom = undefined
    try {
      await steps.forgetFrom(postId, version, from)
    } catch (error) {
      if (reportNotSaved(error)) {
        toForgetFrom = Math.min(toForgetFrom ?? from, from)
        throw error
      }
    }
    // The files of those steps went with their results.
    storedFiles = undefined
  }

  async function sendAllWaiting(): Promise<void> {
    try {
      await forgetOnline()
    } catch {
      return
    }
    const inOrder = [...waiting].toSorted(([one], [other]) => one - other)
    const hasFiles = ([, { end }]: (typeof inOrder)[number]) => leavesFiles(end)
    // Texts and orders don't wait for a storage that takes no files.
    for (const [position, result] of [
      ...inOrder.filter(each => !hasFiles(each)),
      ...inOrder.filter(hasFiles),
    ]) {
      try {
        await save(result)
      } catch (error) {
        if (signal?.aborted || filesFirst.signal.aborted || reportNotSaved(error)) return
      }
      // Something newer of the step may have come meanwhile.
      if (waiting.get(position) === result) waiting.delete(position)
    }
  }

  async function save(result: Waiting): Promise<void> {
    const { step, postFolder } = result.end
    // A journal that does not read stops the run by itself.
    const journal = await readJournal(postFolder).catch((): StepJournal => ({ steps: {} }))
    const laterOrders = stepsWithOrders(journal).filter(id => id !== step.id)
    await steps.save(postId, version, step.id, {
      ...(await resultOf(result)),
      ...(laterOrders.length > 0 && { laterOrders }),
      ...earlierCostsOf(journal),
    })
  }

  /** A step whose files still wait counts as under way. Whoever takes the Post over sees that the order came after it. */
  async function saveWithoutFiles(result: Waiting): Promise<void> {
    const { end, sent } = result
    try {
      // Naming none of the files that were sent would have them deleted.
      if (sent || !leavesFiles(end)) await save(result)
      else if (await isNotOnline(end))
        await save({ end: { ...end, entry: { ...end.entry, state: 'running' } } })
    } catch (error) {
      if (reportNotSaved(error)) throw error
    }
  }

  function leavesFiles({ position, entry }: StepEnd): boolean {
    return entry.state === 'done' && stepFileRoots(files?.steps ?? [], position).length > 0
  }

  async function isNotOnline({ step, outcome }: StepEnd): Promise<boolean> {
    if (!files || outcome !== 'skipped') return true
    const online = await listStoredFiles(files.service)
    return online !== undefined && !online.some(file => file.step === step.id)
  }

  const send = () => inTurn(sendAllWaiting)

  async function resultOf(result: Waiting): Promise<StepResult> {
    const { step, position, entry, postFolder } = result.end
    if (entry.state !== 'done') return stepResultOf(position, entry, null)
    const text = stepWritesText(step) ? await writtenText(step, postFolder) : null
    result.sent ??= await sendFiles(result.end)
    if (files && result.sent.length > 0 && stepSidecarPaths(files.steps, position).length > 0) {
      withCover.set(position, { end: result.end, files: result.sent })
    }
    return stepResultOf(position, entry, text, result.sent)
  }

  async function sendFiles({ step, position, outcome, postFolder }: StepEnd): Promise<readonly StepFile[]> {
    if (!files) return []
    const roots = stepFileRoots(files.steps, position)
    if (roots.length === 0) return []
    const found = readStepFiles(await keptFilesOf(files.steps, position, postFolder), step.id)
    if (!found.ok) {
      const why = sentence('The files the step {name} left cannot be kept online: {problem}', {
        name: step.name,
        problem: asSentence(found.problems[0] ?? ''),
      })
      reportNotSaved(new LibraryCacheError(why, false))
      return []
    }
    const online = (outcome === 'skipped' && (await listStoredFiles(files.service))) || []
    const isStored = ({ path, size }: StepFile) =>
      online.some(file => file.step === step.id && file.path === path && file.size === size)
    if (!found.value.every(isStored)) await sendAll(files, step.id, postFolder, found.value)
    return found.value
  }

  async function sendAll(
    { service, steps: recipe }: NonNullable<typeof files>,
    stepId: string,
    postFolder: string,
    all: readonly StepFile[],
  ): Promise<void> {
    const ends = AbortSignal.any([filesFirst.signal, ...(signal ? [signal] : [])])
    const sending = { postId, version, stepId, postFolder, signal: ends }
    const videoPath = versionVideoPath(recipe)
    const video = all.filter(({ path }) => path === videoPath)
    const others = all.filter(({ path }) => path !== videoPath)
    if (others.length > 0) await service.send({ ...sending, files: others })
    if (video.length > 0) await service.send({ ...sending, files: video, asVersionVideo: true })
    storedFiles = undefined
  }

  async function lookForNewCovers(position: number): Promise<void> {
    for (const [place, { end, files: kept }] of withCover) {
      if (!files || place >= position) continue
      const now = await keptFilesOf(files.steps, place, end.postFolder)
      const isNew = now.some(({ path, size }) => !kept.some(file => file.path === path && file.size === size))
      if (isNew) waiting.set(place, { end: { ...end, outcome: 'skipped' } })
    }
  }

  /** Listed once, until files are sent or forgotten. Undefined when they cannot be listed. */
  function listStoredFiles(
    service: Pick<StepFilesSource, 'list'>,
  ): Promise<readonly ListedStepFile[] | undefined> {
    storedFiles ??= service.list(postId, version).catch(() => undefined)
    return storedFiles
  }

  /** Returns what ends that for whatever is sent next. */
  function cutFilesOffLater(): () => void {
    const mine = filesFirst
    const turn = new AbortController()
    void clock.wait(FILES_BEFORE_ORDER_MS, turn.signal).then(() => turn.signal.aborted || mine.abort())
    return () => {
      turn.abort()
      filesFirst = new AbortController()
    }
  }

  return {
    async onStepsForgotten(position) {
      const isNothingToForget = isUntouched && position === 0
      isUntouched = false
      if (isNothingToForget) return
      for (const places of [waiting, withCover]) {
        for (const place of [...places.keys()]) if (place >= position) places.delete(place)
      }
      toForgetFrom = Math.min(toForgetFrom ?? position, position)
      await send()
    },

    async onStepEnded(end) {
      ordering.abort()
      if (!stepResultIsSaved(end.step)) return
      if (end.outcome === 'ran') await lookForNewCovers(end.position)
      waiting.set(end.position, { end })
      await send()
    },

    async onOrdering(soFar) {
      ordering.abort()
      // Older news of the step must not come after this.
      waiting.delete(soFar.position)
      for (const waitMs of [...ASK_TO_ORDER_AGAIN_MS, undefined]) {
        const hasItsTurn = cutFilesOffLater()
        await send()
        try {
          await inTurn(async () => {
            hasItsTurn()
            await forgetOnline()
            for (const result of waiting.values()) await saveWithoutFiles(result)
            await save({ end: soFar })
          })
          const { at } = soFar.entry.ordering ?? {}
          lastOrder = at === undefined ? undefined : { stepId: soFar.step.id, at }
          return
        } catch (cause) {
          if (!reportNotSaved(cause)) throw new PermanentStepFailure(wordingOf(cause), { cause })
          if (waitMs === undefined || signal?.aborted) throw new OrderHeldBack(NOT_ASKED, { cause })
          await clock.wait(waitMs, signal ?? new AbortController().signal)
        }
      }
    },

    async onOrdered(soFar) {
      if (!stepResultIsSaved(soFar.step)) return
      const { ordering: open, jobs } = soFar.entry
      if (lastOrder?.stepId === soFar.step.id && !open && jobs) lastOrder.jobs = jobs
      const order = { end: soFar }
      waiting.set(soFar.position, order)
      ordering.abort()
      ordering = new AbortController()
      const ended = AbortSignal.any([ordering.signal, ...(signal ? [signal] : [])])
      await send()
      while (!ended.aborted && waiting.get(soFar.position) === order) {
        await clock.wait(ORDER_RETRY_MS, ended)
        if (!ended.aborted) await send()
      }
    },

    async handOnAnswer() {
      const { stepId, at, jobs } = lastOrder ?? {}
      if (!stepId || !at || !jobs) return
      await steps.answer?.(postId, version, stepId, { at, jobs }).catch(reportNotSaved)
    },
  }
}

function keptFilesOf(steps: readonly Step[], position: number, postFolder: string) {
  const paths = [...stepFileRoots(steps, position), ...stepSidecarPaths(steps, position)]
  return scanStepFiles(postFolder, paths)
}

async function writtenText({ name, writes }: Step, postFolder: string): Promise<StepText> {
  const written = await readFile(inPostFolder(postFolder, writes), 'utf8').catch((error: unknown) => {
    throw notSaved(
      sentence('Vellora could not read what the step {name} wrote to keep it online: {problem}', {
        name,
        problem: describeFailure(error),
      }),
    )
  })
  let text: unknown
  try {
    text = JSON.parse(written)
  } catch (error) {
    throw notSaved(
      sentence('What the step {name} wrote is not JSON, so it is not kept online: {problem}', {
        name,
        problem: describeFailure(error),
      }),
    )
  }
  if (isRecord(text)) return text
  throw notSaved(sentence('What the step {name} wrote is not an object, so it is not kept online.', { name }))
}

function notSaved(why: Sentence): LibraryCacheError {
  return new LibraryCacheError(why, false)
}
