import { isRecord, jsonText, type ReadResult, unreadable } from '../core/parsed.ts'
import { type AddProblem, readFields } from '../core/read-fields.ts'
import { t } from '../core/words.ts'
import { isPostFontId } from './post-fonts.ts'
import { isTextColour, isTextLook, isTextSize, type TextLook, type TextSize } from './text-look.ts'
import { isTextBox, type TextBox } from './text-place.ts'

/** How the words of a Pipeline's Posts look; the window calls it the fonts and animations. */
export type TextStyle = {
  /** A Post font; null leaves it to the Recipe. */
  readonly font: string | null
  readonly animations: readonly string[]
  readonly colour: string | null
  readonly size: TextSize
  /** Null leaves it to the Recipe. */
  readonly look: TextLook | null
  readonly capitals: boolean
  readonly box: TextBox | null
}

export type PipelineTextStyle = TextStyle & { readonly pageId: string; readonly pipelineId: string }

export const DEFAULT_TEXT_STYLE: TextStyle = {
  font: null,
  animations: [],
  colour: null,
  size: 'standard',
  look: null,
  capitals: false,
  box: null,
}

type TextAnimation = { readonly id: string; readonly name: string; readonly note: string }

/** The animations of each kind of drawn text; names and notes are for `t`. */
export const TEXT_ANIMATIONS = {
  kinetic: [
    { id: 'slam', name: 'Slam', note: 'Lands from big' },
    { id: 'whip', name: 'Whip', note: 'Flies in from the side' },
    { id: 'flip', name: 'Flip', note: 'Turns over as the colours swap' },
    { id: 'extrude', name: '3D letters', note: 'The letters gain depth' },
  ],
  lyric: [
    { id: 'rise', name: 'Rise', note: 'Word by word, upward' },
    { id: 'slam', name: 'Slam', note: 'All at once, with a hit' },
    { id: 'type', name: 'Type', note: 'Typed out word by word' },
    { id: 'sweep', name: 'Sweep', note: 'Slides across' },
    { id: 'fade', name: 'Fade', note: 'Fades in softly' },
  ],
  promo: [
    { id: 'rise', name: 'Rise', note: 'Rises into place' },
    { id: 'pop', name: 'Pop', note: 'Grows in from small' },
    { id: 'wipe', name: 'Wipe', note: 'Wiped on from one side' },
    { id: 'slide', name: 'Slide', note: 'Slides in' },
  ],
} as const satisfies Readonly<Record<string, readonly TextAnimation[]>>
export type DrawnTextKind = keyof typeof TEXT_ANIMATIONS

const KEYS: readonly string[] = Object.keys(DEFAULT_TEXT_STYLE)
const ANIMATION_IDS: ReadonlySet<unknown> = new Set(
  Object.values(TEXT_ANIMATIONS).flatMap(animations => animations.map(({ id }) => id)),
)

export function checkTextStyle(typed: unknown): ReadResult<TextStyle> {
  if (!isRecord(typed)) return unreadable(t('The fonts and animations are not an object.'))
  const { font, colour = null, size = 'standard', look = null, capitals = false, box = null } = typed
  return readFields(addProblem => {
    const style = {
      font:
        font === null || isPostFontId(font)
          ? font
          : addProblem(t('The font {given} is not one Vellora has.', { given: jsonText(font) })),
      colour:
        colour === null || isTextColour(colour)
          ? (colour?.toLowerCase() ?? null)
          : addProblem(t('The colour {given} is not a colour like #ffc83d.', { given: jsonText(colour) })),
      size: isTextSize(size)
        ? size
        : addProblem(t('The size {given} is not small, standard or big.', { given: jsonText(size) })),
      look:
        look === null || isTextLook(look)
          ? look
          : addProblem(
              t('The style {given} is not plain, shadow, outline or box.', { given: jsonText(look) }),
            ),
      capitals: typeof capitals === 'boolean' ? capitals : addProblem(t('Capitals is not true or false.')),
      box:
        box === null || isTextBox(box)
          ? box && { ...box }
          : addProblem(t('The text box is not a box inside the safe part of the frame.')),
      animations: readAnimations(typed.animations, addProblem),
    }
    for (const key of Object.keys(typed).filter(name => !KEYS.includes(name))) {
      addProblem(t('The fonts and animations have "{key}", which they do not take.', { key }))
    }
    return style
  })
}

export function readPipelineTextStyle(
  body: unknown,
  pageId: string,
  pipelineId: string,
): ReadResult<PipelineTextStyle> {
  if (!isRecord(body)) {
    return unreadable(t("The online service's answer is not a Pipeline's fonts and animations."))
  }
  if (body.pageId !== pageId || body.pipelineId !== pipelineId) {
    return unreadable(t('The online service answered with another Pipeline than the one asked for.'))
  }
  const style = checkTextStyle(
    Object.fromEntries(KEYS.filter(key => key in body).map(key => [key, body[key]])),
  )
  return style.ok ? { ok: true, value: { pageId, pipelineId, ...style.value } } : style
}

function readAnimations(value: unknown, addProblem: AddProblem): readonly string[] | undefined {
  if (!Array.isArray(value)) return addProblem(t('The animations are not a list.'))
  const animations = Array.from(value, (animation: unknown) =>
    typeof animation === 'string' && ANIMATION_IDS.has(animation)
      ? animation
      : addProblem(t('The animation {given} is not one Vellora has.', { given: jsonText(animation) })),
  ).filter(animation => animation !== undefined)
  if (new Set(value).size < value.length) addProblem(t('An animation is named twice.'))
  return animations
}
