import { join } from 'node:path'
import type { ShownCaption } from '@vellora/records/checks/captions/shown-captions.ts'
import type { ReelLayout } from '@vellora/records/compositions/reel/reel-layout.ts'
import type { StorybookRenderSettings } from '@vellora/records/compositions/reel/storybook-render.ts'
import {
  type WordCloudInput,
  wordCloudAss,
  wordCloudGrabs,
} from '@vellora/records/compositions/word-cloud/word-cloud.ts'
import type { Brightness, WordCloudGrab } from '@vellora/records/compositions/word-cloud/word-cloud-tone.ts'
import { wordCloudTextWidth } from '@vellora/records/compositions/word-cloud/word-cloud-widths.ts'
import { frameInput } from '@vellora/records/core/media-input.ts'
import { fieldsOf, isString } from '@vellora/records/core/parsed.ts'
import { roundHalfEven } from '@vellora/records/core/rounding.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import type { HeardWord } from '@vellora/records/timings/word-timings.ts'
import { mapInParallel } from '../../../base/map-in-parallel.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { writeWhole } from '../../../files/write-atomically.ts'
import { argv } from '../../../programs/argv.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { failingForGood } from '../../../runner/step-io.ts'
import { checkFfmpegDrawsCaptions, subtitlesFilter } from '../subtitles-filter.ts'
import { wordCloudBoxes } from './word-cloud-boxes.ts'
import {
  gatherWordCloudFonts,
  missingFontsFailure,
  missingWordCloudFonts,
  type WordCloudFonts,
} from './word-cloud-fonts.ts'

/** What a Reel is made of. `script` is the file's content, when the step reads one. */
export type ReelSources = {
  readonly render: StorybookRenderSettings
  readonly layout: ReelLayout
  readonly words: readonly HeardWord[]
  readonly script: unknown
}

type WordCloud = { readonly input: Omit<WordCloudInput, 'brightness'>; readonly fonts: WordCloudFonts }
type Run = { readonly ffmpeg: string; readonly signal: AbortSignal }
type BurnJob = Run & { readonly picture: string; readonly work: string }

export type WordCloudBurn = {
  readonly ass: string
  readonly filter: string
  readonly captions: readonly ShownCaption[]
}

const GRAB_TIMEOUT_MS = 60_000

/** Finds whatever would keep the word cloud from being drawn, before the picture is rendered. */
export async function prepareWordCloud(
  step: Step,
  sources: ReelSources,
  { fonts, ffmpeg, signal }: Run & { readonly fonts: WordCloudFonts },
): Promise<WordCloud> {
  const input = planWordCloud(step, sources)
  const missing = await missingWordCloudFonts(fonts)
  if (missing.length > 0) throw missingFontsFailure(missing, fonts)
  await checkFfmpegDrawsCaptions(ffmpeg, signal)
  return { input, fonts }
}

/** Colours the words against the rendered picture, and returns the filter that burns them in. */
export async function makeWordCloud({ input, fonts }: WordCloud, job: BurnJob): Promise<WordCloudBurn> {
  const files = { captions: join(job.work, 'captions.ass'), fontsDir: join(job.work, 'fonts') }
  await gatherWordCloudFonts(fonts, files.fontsDir)
  const brightness = await grabBrightness(wordCloudGrabs(input), job)
  const ass = failingForGood(() => wordCloudAss({ ...input, brightness }))
  await writeWhole(files.captions, ass)
  return { ass, filter: subtitlesFilter(files), captions: wordCloudBoxes(ass, input.rules.tracking) }
}

function planWordCloud({ id }: Step, { render, layout, words, script }: ReelSources): WordCloud['input'] {
  const { wordCloud: rules, fps } = render
  if (!rules) {
    throw new PermanentStepFailure(
      sentence(
        `Step "{id}" has captionStyle "word_cloud" but not the word cloud's numbers: wordCloud, the Example's director/word-cloud.json, is missing from its settings.`,
        { id },
      ),
    )
  }
  const input = {
    ...readWordCloudScript(script),
    words,
    shots: shotTimes(layout, fps),
    rules,
    width: wordCloudTextWidth,
  }
  failingForGood(() => wordCloudAss({ ...input, brightness: () => undefined }))
  return input
}

function shotTimes({ shots }: ReelLayout, fps: number): WordCloudInput['shots'] {
  let before = 0
  return shots.map(({ frames, start = before / fps, end = (before + frames) / fps }) => {
    before += frames
    return { start, end }
  })
}

function readWordCloudScript(script: unknown) {
  const { key_words: keyWords, key_word: keyWord, quote, author } = fieldsOf(script)
  return {
    ...(Array.isArray(keyWords) && { keyWords: keyWords.filter(isString) }),
    ...(isString(keyWord) && { keyWord }),
    ...(isString(quote) && { quote }),
    ...(isString(author) && { author }),
  }
}

async function grabBrightness(
  grabs: readonly WordCloudGrab[],
  { ffmpeg, picture, signal }: BurnJob,
): Promise<Brightness> {
  const keyOf = ({ at, width, height }: WordCloudGrab) => `${at} ${width} ${height}`
  const different = new Map(grabs.map(grab => [keyOf(grab), grab]))
  const cells = await mapInParallel(different, async ([key, { at, width, height }]) => {
    const moment = (roundHalfEven(at * 100) / 100).toFixed(2)
    const filter = `scale=${width}:${height},format=gray`
    const args = argv`-v error ${frameInput(picture, moment)} -frames:v 1 -vf ${filter} -f rawvideo -`
    const { stdout } = await runToEnd('Reading a frame of the picture', ffmpeg, args, {
      signal,
      timeoutMs: GRAB_TIMEOUT_MS,
    })
    return [key, stdout.length > 0 ? stdout : undefined] as const
  })
  const byKey = new Map(cells)
  return grab => byKey.get(keyOf(grab))
}
