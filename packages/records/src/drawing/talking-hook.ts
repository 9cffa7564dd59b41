import type { WordsPlace } from '../compositions/pictures/picture-settings.ts'
import { hasHebrew } from '../core/has-hebrew.ts'
import { writtenWords } from '../core/text-words.ts'
import type { FaceBox } from '../footage/talking/talking-face.ts'
import type { TalkingLook } from '../footage/talking/talking-looks.ts'
import type { AssEvent } from './ass-file.ts'
import { filledRows, plainSubtitle } from './spoken-lines.ts'
import {
  CAPTION_LINE_HEIGHT,
  TALKING_CAPTIONS,
  talkingCaptionsPlace,
  talkingLineBreaks,
} from './talking-caption-lines.ts'
import { inLookCase, offsetTags, scaleTags, softTags, styleName } from './talking-caption-paint.ts'

type HookSize = { readonly scale: number; readonly rows: readonly string[]; readonly height: number }

const { width, bottom, faceGap, highest, hookTop, hookSeconds, hookLeast } = TALKING_CAPTIONS
/** In seconds. */
export const HOOK_FADE = 0.25
const HOOK_SCALES = [1, 0.85, 0.72, hookLeast]

/** The line that shows for a Post's first seconds. */
export function hookEvent(
  hook: string,
  look: TalkingLook,
  seconds: number,
  face: FaceBox | undefined,
  wordsPlace?: WordsPlace,
): AssEvent | undefined {
  const words = writtenWords(plainSubtitle(hook))
  const end = Math.min(hookSeconds, seconds)
  if (words.length === 0 || end <= 0) return undefined
  const { scale, rows, bottom } = placedHook(words, look, face, wordsPlace)
  const scaled = scale === 1 ? '' : scaleTags(Math.round(scale * 100))
  const tags = `\\an2\\pos(${width / 2},${bottom})\\fad(${HOOK_FADE * 1000},${HOOK_FADE * 1000})${scaled}${softTags(look)}${offsetTags(look)}`
  const text = `{${tags}}${inLookCase(rows.join('\\N'), look)}`
  return { layer: 1, start: 0, end, style: styleName('Hook', hasHebrew(hook)), text }
}

/** As large as fits above the face, else between the face and the captions, else small at the top. */
function placedHook(
  words: readonly string[],
  look: TalkingLook,
  face: FaceBox | undefined,
  wordsPlace: WordsPlace | undefined,
): HookSize & { readonly bottom: number } {
  if (!face) {
    const whole = hookAt(1, words, look)
    return { ...whole, bottom: hookTop + whole.height }
  }
  const largestIn = (room: number) =>
    HOOK_SCALES.map(scale => hookAt(scale, words, look)).find(({ height }) => height <= room)
  const captions = talkingCaptionsPlace(look, face, wordsPlace)
  const floor = captions.bottom < face.y ? captions.bottom - captions.height : face.y - faceGap
  const above = largestIn(floor - highest)
  const underTop = Math.round(face.y + face.height + faceGap)
  const under = largestIn(captions.bottom - Math.round(captions.height) - underTop)
  if (!above && under) return { ...under, bottom: underTop + under.height }
  // Words in the middle of the frame leave room under them.
  const lowest = above ? undefined : largestIn(bottom - captions.bottom - faceGap)
  if (lowest) return { ...lowest, bottom }
  const size = above ?? hookAt(hookLeast, words, look)
  const wanted = Math.min(hookTop + size.height, Math.round(floor))
  return { ...size, bottom: Math.max(highest + size.height, wanted) }
}

function hookAt(scale: number, words: readonly string[], look: TalkingLook): HookSize {
  const rows = filledRows(words, Math.floor(talkingLineBreaks(look, 1).maxLetters / scale))
  return { scale, rows, height: Math.round(rows.length * look.size * scale * CAPTION_LINE_HEIGHT) }
}
