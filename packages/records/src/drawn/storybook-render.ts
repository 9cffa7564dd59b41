import {
  fieldsOf,
  isNotNegative,
  isNumber,
  isOneOf,
  isPositive,
  isRecord,
  isWholePositive,
  jsonText,
  type ReadResult,
} from '../core/parsed.ts'
import { readFields, type Say, said } from '../core/read-fields.ts'
import { inputProblem, readStepInputs, type StepInputs } from '../recipes/step-inputs.ts'
import type { WrittenStep } from '../recipes/step-settings.ts'
import { readSafeArea, type SafeArea } from './safe-area.ts'
import { parseWordCloudRules, type WordCloudRules } from './word-cloud-rules.ts'

export const STORYBOOK_RENDER_ACTION = 'storybook_render'

/** Sentences in the sky of each painting, or the narration's words as a cloud. */
export const CAPTION_STYLES = ['sky', 'word_cloud'] as const
export type CaptionStyle = (typeof CAPTION_STYLES)[number]

export type StorybookRenderSettings = {
  readonly captionStyle: CaptionStyle
  readonly inputs: StepInputs<(typeof NEEDED_INPUTS)[number], 'music' | 'script'>
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly safe: SafeArea
  /** In pixels. */
  readonly caption: { readonly size: number; readonly line: number; readonly tracking: number }
  /** The least heights of figures: the hero's as a share of the frame, the others' as shares of the hero. */
  readonly heights: { readonly hero: number; readonly other: number; readonly child: number }
  readonly fit: FigureRules
  /** The shares of edges in the word area at which the veil behind the word cloud begins and is full. */
  readonly veil: { readonly from: number; readonly full: number }
  readonly coverFeather?: number
  readonly wordCloud?: WordCloudRules
  readonly loudness: number
  readonly maxTruePeak: number
  readonly maxMegabytes: number
}

/** How figures are fitted to the paintings that they stand in. */
export type FigureRules = {
  /** The pose in which each sitting pose sits on the ground. */
  readonly groundSit: Readonly<Record<string, string>>
  /** The angle at which each turn shows a figure. */
  readonly turns: Readonly<Record<string, number>>
  /** The shortest walk into the picture, and the smallest figure at its end, as shares of the frame. */
  readonly awayMin: number
  readonly figMin: number
}

const INPUTS = ['layout', 'timings', 'voice', 'music', 'plates'] as const
const NEEDED_INPUTS = ['layout', 'timings', 'voice', 'plates'] as const

export function parseStorybookRender({
  settings: written,
  reads = [],
}: WrittenStep): ReadResult<StorybookRenderSettings> {
  const settings = fieldsOf(written)
  const { captionStyle = 'sky' } = settings
  return readFields(say => {
    const style = isOneOf(CAPTION_STYLES, captionStyle)
      ? captionStyle
      : say(`has captionStyle ${jsonText(captionStyle)}, which is not one of ${CAPTION_STYLES.join(', ')}.`)
    const inputs = readInputs(settings.inputs, reads, say)
    if (!isRecord(settings.director)) {
      say("needs director in its settings: the Example's director/settings.json.")
    }
    if (!isRecord(settings.measured)) {
      say("needs measured in its settings: the Example's publisher/measured-checks.json.")
    }
    const director = isRecord(settings.director) ? readDirector(settings.director, say) : undefined
    const coverFeather = isRecord(settings.cover)
      ? numberReader(settings.cover, 'director/cover.json', say)('FEATHER', isPositive, 'a number of pixels above 0')
      : undefined
    const wordCloud =
      settings.wordCloud === undefined ? undefined : said(parseWordCloudRules(settings.wordCloud), say)
    const measured = isRecord(settings.measured) ? readMeasured(settings.measured, say) : undefined
    const safe = isRecord(settings.director) ? readSafe(settings.director.SAFE, say) : undefined
    return {
      captionStyle: style,
      inputs,
      width: director?.width,
      height: director?.height,
      fps: measured?.fps,
      safe,
      caption: director?.caption,
      heights: director?.heights,
      fit: director?.fit,
      veil: director?.veil,
      ...(coverFeather !== undefined && { coverFeather }),
      ...(wordCloud && { wordCloud }),
      loudness: measured?.loudness,
      maxTruePeak: measured?.maxTruePeak,
      maxMegabytes: measured?.maxMegabytes,
    }
  })
}
