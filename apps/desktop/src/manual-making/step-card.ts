import { readdir, stat } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { ideaLanes } from '@vellora/examples/storybook/story-calendar.ts'
import { textStepWrites } from '@vellora/examples/storybook/storybook-text.ts'
import { parseChecksReport } from '@vellora/records/checks/checks-report.ts'
import { PICTURE_REEL_FILES } from '@vellora/records/compositions/pictures/picture-reel.ts'
import { fieldsOf, isNumber, isRecord, isString, recordsIn, valueRead } from '@vellora/records/core/parsed.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { TALKING_PLAN_MARK, TALKING_WORDS_ACTION } from '@vellora/records/footage/talking/talking.ts'
import { readTalkingPlan } from '@vellora/records/footage/talking/talking-plan.ts'
import {
  clipFacts,
  clipLine,
  readClipInfo,
  transcriptLines,
} from '@vellora/records/footage/uploaded/uploaded-clip-info.ts'
import { UPLOADED_FILES, UPLOADED_STEPS } from '@vellora/records/footage/uploaded/uploaded-video.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { manualFields, type StepAnswer } from '@vellora/records/making/manual/manual-fields.ts'
import type { CardField, ManualCard } from '@vellora/records/making/manual/manual-making-state.ts'
import { talkingPlanFields } from '@vellora/records/making/manual/talking-plan-fields.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { parseWordTimings } from '@vellora/records/timings/word-timings.ts'
import { manualMediaAddress } from '@vellora/records/window/manual-media.ts'
import { tryReadJson } from '../files/json-file.ts'
import { answerSchemaOf } from '../runner/last-answers.ts'
import { type OpenPost, pathIn } from './open-post.ts'
import { stepPicturesOf, versionOf } from './step-pictures.ts'
import { stepPlayedFileOf, stepPlayedOf } from './step-played.ts'

type PostFiles = Pick<OpenPost, 'folder'> & { readonly record: Pick<OpenPost['record'], 'uploaded'> }

/** A larger output is shown by its name and size. */
const READ_MAX_BYTES = 2_000_000
const KB = 1024
const EMPTY_CARD: ManualCard = { fields: [], file: null }

/** What a made step wrote. Never fails: what cannot be read falls back to a line about the file. */
export async function cardOf(post: PostFiles, step: Step): Promise<ManualCard> {
  const output = pathIn(post, step.writes)
  const status = await stat(output).catch(() => undefined)
  if (!status) return EMPTY_CARD
  const pictures = await stepPicturesOf(post, step)
  if (pictures) {
    const count = pictures.length
    return { fields: [], file: tn(count, '{count} picture', '{count} pictures', { count }), pictures }
  }
  if (status.isDirectory()) return folderCard(step, output)
  const written = status.size <= READ_MAX_BYTES ? await tryReadJson(output) : undefined
  const card =
    (await uploadedCardOf(post, step, written)) ??
    (await talkingCardOf(post, step, written)) ??
    (await resultCard(post, step, written))
  if (card) return card
  const played = await stepPlayedOf(output, step.id)
  const file = (await stepPlayedFileOf(output)) ?? output
  const { size } = await stat(file).catch(() => status)
  return { fields: [], file: `${basename(file)} · ${sizeText(size)}`, ...(played && { played }) }
}

async function folderCard(step: Step, folder: string): Promise<ManualCard> {
  const reel = fieldsOf(await tryReadJson(join(folder, PICTURE_REEL_FILES.manifest)))
  if (reel.made === false && isString(reel.reason)) {
    return {
      fields: [{ key: 'reel', label: 'Reel', kind: 'shown', value: translated(reel.reason) }],
      file: null,
      madeNothing: true,
    }
  }
  const count = (await readdir(folder).catch(() => [])).length
  if (count === 0) return EMPTY_CARD
  const played = await stepPlayedOf(folder, step.id)
  return {
    fields: [],
    file: `${basename(folder)} · ${tn(count, '{count} file', '{count} files', { count })}`,
    ...(played && { played }),
  }
}

async function resultCard(post: PostFiles, step: Step, written: unknown): Promise<ManualCard | undefined> {
  if (step.kind === 'check') {
    const checks = valueRead(parseChecksReport(written))
    return checks && { ...EMPTY_CARD, checks }
  }
  if (step.kind !== 'ai' || !isRecord(written)) return undefined
  return { fields: [...(await ideaBehind(post, step)), ...resultFields(step, written)], file: null }
}

function resultFields(step: Step, result: StepAnswer): readonly CardField[] {
  const { besides, copies } = textStepWrites(step.settings)
  const fields = manualFields(result, answerSchemaOf(step), besides)
  return withLanesFollowed(
    step,
    fields.filter(({ key }) => !copies.includes(key)),
  )
}

/** A script's card begins with the idea that it tells. */
async function ideaBehind(post: PostFiles, { settings, reads }: Step): Promise<readonly CardField[]> {
  const brief = reads?.[0]
  if (settings.storybook !== 'script' || brief === undefined) return []
  const { idea } = fieldsOf(await tryReadJson(pathIn(post, brief)))
  const value = isString(idea) ? idea.trim() : ''
  return value === '' ? [] : [{ key: 'idea', label: 'Idea', kind: 'shown', value }]
}

/** An idea's look and voice are those of the lane that the Maker chooses. */
function withLanesFollowed({ settings }: Step, fields: readonly CardField[]): readonly CardField[] {
  const lanes = settings.storybook === 'idea' ? ideaLanes(settings) : undefined
  if (!lanes) return fields
  return fields.map(field => {
    const { key, kind } = field
    if (kind !== 'shown' || (key !== 'look' && key !== 'voice')) return field
    const values = Object.fromEntries([...lanes].map(([name, lane]) => [name, lane[key]]))
    return { ...field, follows: { key: 'lane', values } }
  })
}

async function uploadedCardOf(
  post: PostFiles,
  { id }: Step,
  written: unknown,
): Promise<ManualCard | undefined> {
  if (!post.record.uploaded) return undefined
  if (id === UPLOADED_STEPS.video) return videoCard(post, written)
  return id === UPLOADED_STEPS.transcript && Array.isArray(written) ? transcriptCard(written) : undefined
}

/** What was said in a clip, and what is planned for it. */
async function talkingCardOf(post: PostFiles, step: Step, written: unknown): Promise<ManualCard | undefined> {
  const { settings, reads } = step
  if (settings.action === TALKING_WORDS_ACTION && Array.isArray(written)) return transcriptCard(written)
  const wordsFile = settings.talking === TALKING_PLAN_MARK ? reads?.[0] : undefined
  if (wordsFile === undefined || !isRecord(written)) return undefined
  const heard = valueRead(parseWordTimings(await tryReadJson(pathIn(post, wordsFile))))
  const plan = heard && valueRead(readTalkingPlan(written, heard))
  return plan && { fields: talkingPlanFields(resultFields(step, written), plan, heard), file: null }
}

async function videoCard(post: PostFiles, written: unknown): Promise<ManualCard | undefined> {
  const info = valueRead(readClipInfo(written))
  if (!info) return undefined
  const size = sizeText(info.bytes)
  const video = await versionOf(pathIn(post, UPLOADED_FILES.video))
  const cover = await versionOf(pathIn(post, UPLOADED_FILES.cover))
  const poster = cover === undefined ? null : manualMediaAddress('picture', cover)
  return {
    fields: [],
    file: clipLine(info, size),
    facts: clipFacts(info, size),
    ...(video && { video: { src: manualMediaAddress('video', video), poster, seconds: info.seconds } }),
  }
}

function transcriptCard(written: readonly unknown[]): ManualCard {
  const words = recordsIn(written).flatMap(({ word, start, end }) =>
    isString(word) && isNumber(start) && isNumber(end) ? [{ word, start, end }] : [],
  )
  const value = transcriptLines(words, false).join('\n') || t('Nothing is said in this video.')
  return { fields: [{ key: 'said', label: 'What was said', kind: 'shown', value }], file: null }
}

function sizeText(bytes: number): string {
  if (bytes < KB) return `${bytes} B`
  return bytes < KB * KB ? `${Math.round(bytes / KB)} KB` : `${(bytes / KB / KB).toFixed(1)} MB`
}
