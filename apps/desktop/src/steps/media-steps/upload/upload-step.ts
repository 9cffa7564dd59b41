import { stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { parseChecksReport } from '@vellora/records/checks/checks-report.ts'
import { readFilmWords, readVersionWords } from '@vellora/records/checks/words/version-words.ts'
import { parsedJson } from '@vellora/records/core/parsed.ts'
import { type ClipFramingKind, readClipFramingRecord } from '@vellora/records/footage/clip/clip-recipe.ts'
import { type KeptRecord, readTalkingKept } from '@vellora/records/footage/talking/talking-kept.ts'
import { readFilmContents } from '@vellora/records/launch-film/film-contents.ts'
import { sheetChecks } from '@vellora/records/post-sheet/check-sheet.ts'
import type { VersionFacts } from '@vellora/records/post-sheet/upload-finish.ts'
import { parseUploadStep, type UploadInputs } from '@vellora/records/steps/upload-step.ts'
import { messageOf } from '../../../base/error-message.ts'
import { readIfThere } from '../../../files/read-if-there.ts'
import type { Confirmation, PostUpload } from '../../../post-upload/post-upload.ts'
import type { FfmpegPrograms } from '../../../programs/find-ffmpeg.ts'
import { readJournal } from '../../../runner/journal-file.ts'
import { readJsonFile } from '../../../runner/read-json-file.ts'
import { inPostFolder } from '../../../runner/run-step.ts'
import type { StepContext, StepExecutor } from '../../../runner/run-types.ts'
import { readMade, settingsOf, writeJson } from '../../../runner/step-io.ts'
import { type CoverTools, pickCover } from '../../pictures/pick-cover.ts'
import { readGrokReport } from '../../tool-steps/plates-folder.ts'
import { refuseSameAgain } from './same-again.ts'
import { type PlatesLibrary, type SavedPlates, savePlatesToLibrary } from './save-plates.ts'
import { bytesSent, forTheRunner, journalFacts, type PostToUpload } from './sending.ts'
import { cutForStory } from './story-cut.ts'

export type UploadStepDeps = {
  readonly upload: Pick<PostUpload, 'send'>
  readonly post: PostToUpload
  /** Plates are saved only with it. */
  readonly library?: PlatesLibrary
  /** In seconds. */
  readonly measureLength?: (video: string, signal: AbortSignal) => Promise<number | null>
  /** Without them the render's own cover goes out. */
  readonly cover?: CoverTools
  /** For Pipelines whose Reels go out as Stories too. */
  readonly story?: FfmpegPrograms
  /** For Clips: where in the Post's folder it stands how they were framed. */
  readonly framing?: string
}

/** What an upload step writes: where the Post stands once the online service has it. */
export type UploadedRecord = Confirmation &
  Pick<PostToUpload, 'postId' | 'version'> & {
    readonly plates: { readonly skipped: true } | SavedPlates | { readonly failed: string }
  }

/** Sends a made video Post to the online service. */
export function uploadStep(deps: UploadStepDeps): StepExecutor {
  const { upload, post } = deps
  return async (step, context) => {
    const { postFolder, output, signal, reportProgress } = context
    const settings = settingsOf(step, parseUploadStep)
    const { inputs } = settings
    const facts = await madeFacts(deps, inputs, context)

    const video = inPostFolder(postFolder, inputs.video)
    const keepHandedIn = await refuseSameAgain(postFolder, post, [video], facts.words)
    const renderCover = inPostFolder(postFolder, inputs.cover)
    const lengthSeconds = (await deps.measureLength?.(video, signal)) ?? null
    const picked =
      deps.cover && settings.cover === 'agent'
        ? await pickCover({ deps: deps.cover, step, context, video, lengthSeconds, renderCover })
        : undefined
    const cover = picked?.file ?? renderCover
    const story =
      deps.story &&
      (await cutForStory({
        ffmpeg: deps.story,
        video,
        lengthSeconds,
        output: join(dirname(output), 'story.mp4'),
        signal,
        note: context.recordNote,
      }))
    await recordSize(context, story === undefined ? [video, cover] : [video, cover, story])

    const { state, confirmedAt } = await forTheRunner(
      upload.send({
        postId: post.postId,
        version: post.version,
        video,
        cover,
        story,
        ...(picked && { frames: picked.frames.map(({ file }) => file) }),
        facts: {
          ...facts,
          lengthSeconds,
          ...(picked && {
            cover: { ms: picked.ms, frames: picked.frames.map(({ ms }) => ms), source: picked.source },
          }),
        },
        signal,
        onProgress: bytesSent(reportProgress),
      }),
    )
    await keepHandedIn()
    const plates = await savePlates(deps, inputs, context, { state, title: facts.words.title })
    const { postId, version } = post
    const record: UploadedRecord = { postId, version, state, confirmedAt, plates }
    await writeJson(output, record)
  }
}

/** How a Clip was framed, from the note of the step that framed it. */
async function framingKindOf(
  file: string,
  note: (text: string) => Promise<void>,
): Promise<ClipFramingKind | undefined> {
  const text = (await readIfThere(file))?.toString('utf8')
  if (text === undefined) return undefined
  const written = parsedJson(text)
  if (written === undefined) {
    await note(
      'The note on how the Clip was framed is not readable, so the Post does not say how it was framed.',
    )
    return undefined
  }
  const framing = readClipFramingRecord(written)
  if (framing.ok) return framing.value.kind
  await note(
    `The note on how the Clip was framed is not one this Vellora reads, so the Post does not say how it was framed: ${framing.problems.join(' ')}`,
  )
  return undefined
}

/** All that the Version's sheet says but what the files themselves show. */
async function madeFacts(
  { post, framing }: UploadStepDeps,
  inputs: UploadInputs,
  { postFolder, recordNote }: StepContext,
): Promise<VersionFacts> {
  const report = await readMade(postFolder, inputs.report, "the Checks' report", parseChecksReport)
  const readWords = inputs.film ? readFilmWords : readVersionWords
  const words = await readMade(postFolder, inputs.words, "the Post's words", readWords)
  const journal = await readJournal(postFolder)
  const platesReport = inputs.plates && (await readGrokReport(inPostFolder(postFolder, inputs.plates)))
  const film =
    inputs.film &&
    (await readMade(postFolder, inputs.film, 'the list of what is in the film', readFilmContents))
  const talkingKept = inputs.kept && (await keptLines(inPostFolder(postFolder, inputs.kept), recordNote))
  const clipFraming = framing && (await framingKindOf(inPostFolder(postFolder, framing), recordNote))
  return {
    lengthSeconds: null,
    ...journalFacts(journal, post),
    checks: sheetChecks(report),
    words,
    ...(platesReport && { platesReport }),
    ...(film && { film }),
    ...(clipFraming && { clipFraming }),
    ...(talkingKept && { talkingKept }),
  }
}

async function keptLines(
  file: string,
  note: (text: string) => Promise<void>,
): Promise<KeptRecord | undefined> {
  const kept = readTalkingKept(await readJsonFile(file, 'what Vellora kept'))
  if (kept.ok) return kept.value
  await note(`What Vellora kept cannot be shown on the Post sheet: ${kept.problems.join(' ')}`)
  return undefined
}

async function recordSize({ recordSize: record }: StepContext, files: readonly string[]): Promise<void> {
  const found = await Promise.all(files.map(file => stat(file).catch(() => undefined)))
  const sizes = found.flatMap(file => file?.size ?? [])
  if (sizes.length < files.length) return
  await record({ unit: 'bytes', count: sizes.reduce((sum, size) => sum + size, 0) })
}

/** The Post is handed in by now: no trouble with its plates takes that back. */
async function savePlates(
  { library, post: { pageId, postId } }: UploadStepDeps,
  { plates }: UploadInputs,
  { postFolder, signal, recordNote }: StepContext,
  { state, title }: { readonly state: string; readonly title: string },
): Promise<UploadedRecord['plates']> {
  if (!library || plates === undefined) return { skipped: true }
  try {
    const platesFolder = inPostFolder(postFolder, plates)
    return await savePlatesToLibrary(library, { pageId, post: { id: postId, title }, platesFolder, signal })
  } catch (error) {
    signal.throwIfAborted()
    const failed = messageOf(error)
    const lead = state === 'scheduled' ? 'The Post is Scheduled' : 'The Post is waiting for approval'
    await recordNote(`${lead}, but its plates could not be saved to the Library: ${failed}`)
    return { failed }
  }
}
