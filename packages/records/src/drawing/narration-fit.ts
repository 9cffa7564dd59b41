import { BLUEPRINT_FORMAT } from '../blueprint/blueprint.ts'
import { measureBlueprint } from '../blueprint/measure-blueprint.ts'
import {
  type CaptionRules,
  captionBox,
  sentenceCaptions,
  type TextWidth,
} from '../compositions/reel/reel-captions.ts'
import type { StorybookRenderSettings } from '../compositions/reel/storybook-render.ts'
import { writtenWords } from '../core/text-words.ts'
import { t } from '../core/words.ts'
import type { VideoSize } from '../text-style/safe-area.ts'
import { captionGroups } from '../timings/caption-groups.ts'
import type { HeardWord } from '../timings/word-timings.ts'
import { checkFit, type FreeCheckFinding, quotedLine } from './blueprint-checks.ts'
import { motionPromoCaptionsPart } from './motion-promo-blueprint.ts'

const WORD_EVERY_SECONDS = 0.3
const WORD_SECONDS = 0.2

/** Whether a promo's captions will fit, judged before there is a voice to time them by. */
export function promoNarrationFit(
  narration: string,
  { width, height, fps }: VideoSize,
): readonly FreeCheckFinding[] {
  const words = readEvenly(narration)
  const last = words.at(-1)
  if (!last) return []
  const frames = Math.ceil((last.end + 1) * fps)
  const measured = measureBlueprint({
    blueprint: BLUEPRINT_FORMAT,
    size: [width, height],
    fps,
    length: frames / fps,
    parts: [motionPromoCaptionsPart(captionGroups(words, fps, frames), fps)],
  })
  return measured.ok ? checkFit(measured.value) : []
}

/** Whether the sky captions of a narration will fit. Captions of other styles are not judged. */
export function storybookCaptionsFit(
  text: string,
  {
    captionStyle,
    height,
    safe,
    caption,
  }: Pick<StorybookRenderSettings, 'captionStyle' | 'height' | 'safe' | 'caption'>,
  width: TextWidth,
): readonly FreeCheckFinding[] {
  if (captionStyle !== 'sky') return []
  const rules = { height, safe, ...caption }
  return sentenceCaptions(readEvenly(text), 0, rules, width).flatMap((each, index) => {
    if (fits(each.text, rules, width)) return []
    const item = index + 1
    const sentence = t(
      'Part "captions", item {item}: {text} does not fit in two lines at the smallest size: use fewer or shorter words.',
      { item, text: quotedLine(each.text) },
    )
    return { rule: 'fit', part: 'captions', item, seconds: 0, sentence }
  })
}

function readEvenly(text: string): readonly HeardWord[] {
  return writtenWords(text).map((word, place) => {
    const start = WORD_EVERY_SECONDS * place
    return { word, start, end: start + WORD_SECONDS }
  })
}

function fits(text: string, rules: CaptionRules, width: TextWidth): boolean {
  try {
    captionBox(text, rules.safe.top / rules.height, rules, width)
    return true
  } catch (error) {
    if (error instanceof Error && error.message.startsWith('The caption does not fit')) return false
    throw error
  }
}
