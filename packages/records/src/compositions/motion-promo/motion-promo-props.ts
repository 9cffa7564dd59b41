/*
 * Turns a parsed render, brief and timed plan into the values a promo is drawn from, with seconds
 * converted to frames and text sized in pixels. `buildPromoProps` makes up to three attempts
 * through `styledProps`, each with a plainer style, and takes the first whose words fit.
 * `styledProps` either returns complete props or the problems met on the way, so a caller never
 * gets a half-fitting promo. Two helpers stand apart from that path: one puts the script's
 * spelling on the heard words before they become captions, the other picks the time of the cover.
 */
import { oneLine } from '../../core/line-fitting.ts'
import { ownValue } from '../../core/own-value.ts'
import { jsonText, type ReadResult, unreadable } from '../../core/parsed.ts'
import { milliseconds } from '../../core/rounding.ts'
import { alignLyrics } from '../../footage/lyric/lyric-alignment.ts'
import { drawnFont } from '../../text-style/post-fonts.ts'
import type { SafeArea } from '../../text-style/safe-area.ts'
import { BOX_EXTRA_EM, readableLetters, type TextLook } from '../../text-style/text-look.ts'
import { allowedMove, textBoxArea } from '../../text-style/text-place.ts'
import { type CaptionGroup, captionGroups } from '../../timings/caption-groups.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import { type DrawnTextStyle, drawnTextStyle } from '../drawn-text-style.ts'
import type { PromoBrief, PromoScene, SceneAnimation, TimedScenePlan } from './motion-promo-plan.ts'
import type { MotionPromoRender, PromoPalette } from './motion-promo-render.ts'
import { type HeadlineMeasure, sceneSizes } from './motion-promo-sizes.ts'

/**
 * A scene as drawn: the start word has served its purpose once the plan is timed, and seconds have
 * become a start frame and a length.
 */
type SceneProps = Omit<PromoScene, 'startWord'> & {
  readonly from: number
  readonly frames: number
  readonly headlineSize: number
  readonly detailSize?: number
}

/** All that the "Promo" composition is drawn from; times are frames, and places and sizes pixels. */
export type PromoProps = {
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly frames: number
  readonly product: string
  readonly palette: PromoPalette
  /**
   * Kept even when `textBox` is set; the box then decides the width the scenes are sized for.
   */
  readonly safe: SafeArea
  /** Where a person placed the words. */
  readonly textBox?: SafeArea
  readonly scenes: readonly SceneProps[]
  readonly captions: readonly CaptionGroup[]
  /** Whether the captions stand over the scenes, not under them. */
  readonly captionsOnTop?: true
  readonly font: { readonly family: string; readonly weight: number; readonly width: number }
  readonly look: TextLook
  readonly capitals: boolean
}

export type PromoParts = {
  readonly render: MotionPromoRender
  readonly brief: PromoBrief
  readonly plan: TimedScenePlan
  /** What the captions show. */
  readonly words: readonly HeardWord[]
}

type PromoStyle = DrawnTextStyle<SceneAnimation>

const SCRIPT_HEARD_AT_LEAST = 0.6
const COVER_AFTER_SECONDS = 1
const COVER_BEFORE_HOOK_ENDS_SECONDS = 0.1
/**
 * Caps the list after all scenes have been measured, so a long plan does not flood the reader with
 * messages.
 */
const MAX_PROBLEMS = 6

/** The script's own words at the times of the heard ones; the heard ones where the two do not match. */
export function scriptOnVoice(narration: string, heard: readonly HeardWord[]): readonly HeardWord[] {
  const end = heard.at(-1)?.end
  // With nothing heard there is no last end to align against, so the empty list goes back as it
  // is.
  if (end === undefined) return heard
  // The whole script goes in as a single line, because line breaks and double spaces in it mean
  // nothing to the voice. "Slow  tools?\nMeet Lamp." thus still matches the heard "slow tools meet
  // lamp".
  const aligned = alignLyrics([{ n: 1, text: oneLine(narration) }], heard, end + 1, SCRIPT_HEARD_AT_LEAST)
  if (!aligned.ok) return heard
  return aligned.value.lines.flatMap(({ words }) =>
    words.map(({ word, start, end }) => ({ word, start, end })),
  )
}

/** Draws a promo in the Pipeline's style. Words that do not fit are set in Vellora's own face, then outside their box. */
export function buildPromoProps(
  parts: PromoParts,
  style: PromoStyle = drawnTextStyle('promo'),
): ReadResult<PromoProps> {
  const own = drawnTextStyle('promo')
  // The look, scale and capitals go back to the defaults along with the font, since they affect
  // how wide words run. The chosen colour, moves and box stay.
  const inOwnFace = { ...style, font: own.font, look: { ...own.look, colour: style.look.colour } }
  const props = styledProps(parts, style)
  if (props.ok) return props
  const plainer = styledProps(parts, inOwnFace)
  // If the last attempt fails too, its problems are the ones reported. A missing palette fails all
  // three the same way, so its message survives.
  return plainer.ok ? plainer : styledProps(parts, { ...inOwnFace, box: null })
}

/** The second of the promo that makes its cover: soon after its hook has come on. */
export function promoCoverSeconds({ scenes: [hook] }: Pick<TimedScenePlan, 'scenes'>): number {
  // A plan without scenes has no hook, so the first moment serves as the cover.
  if (!hook) return 0
  // Never earlier than the hook's start: for a hook from 2 to 2.05 s, 1.95 would fall before it,
  // so 2 is used.
  const latest = Math.max(hook.start, hook.end - COVER_BEFORE_HOOK_ENDS_SECONDS)
  // Rounding clears floating-point residue, such as 1.05 − 0.1 coming out slightly above 0.95.
  return milliseconds(Math.min(hook.start + COVER_AFTER_SECONDS, latest))
}

function styledProps(
  { render, brief, plan, words }: PromoParts,
  { font, moves, look, box }: PromoStyle,
): ReadResult<PromoProps> {
  const { width, height, fps, safe, palettes, place } = render
  // Looks at the object's own keys, so a palette name like "constructor" counts as missing.
  const palette = ownValue(palettes, brief.palette)
  if (!palette) {
    const names = Object.keys(palettes).join(', ')
    return unreadable(
      `The brief has palette ${jsonText(brief.palette)}, which the render has no colours for (it has ${names}).`,
    )
  }
  const frames = Math.round(plan.seconds * fps)
  const textBox = box ? textBoxArea(box, width, height) : undefined
  const area = textBox ?? safe
  // Widths are relative to the own face in the same case. A narrower face counts as 1, so it is
  // not set larger for being narrow.
  const measure: HeadlineMeasure = {
    width: Math.max(1, font.width / drawnFont('bricolage', look.capitals ? 'promoCaps' : 'promo').width),
    scale: look.scale,
    extraEm: look.look === 'box' ? BOX_EXTRA_EM : 0,
    capitals: look.capitals,
  }
  const problems: string[] = []
  // The first scene is pinned to frame 0 whatever its start, so the promo does not open on an
  // empty frame.
  const starts = plan.scenes.map(({ start }, index) => (index === 0 ? 0 : Math.round(start * fps)))
  // Each length is the distance to the next scene's rounded start, and the last runs to the total.
  // With starts of 0, 100 and 180 in 285 frames that gives 100, 80 and 105. Rounding each length
  // by itself could leave a gap or an overlap of a frame.
  const scenes = plan.scenes.map((scene, index): SceneProps => {
    const { kind, animation, headline, detail, icon } = scene
    const from = starts[index] ?? 0
    return {
      kind,
      animation: allowedMove(animation, moves, index),
      from,
      frames: (starts[index + 1] ?? frames) - from,
      headline,
      ...(detail !== undefined && { detail }),
      ...(icon && { icon }),
      ...sceneSizes(scene, index + 1, area.right - area.left, problems, measure),
    }
  })
  // `sceneSizes` adds to `problems` while the scenes are mapped, so this check has to come after
  // the map.
  if (problems.length > 0) return { ok: false, problems: problems.slice(0, MAX_PROBLEMS) }
  return {
    ok: true,
    value: {
      width,
      height,
      fps,
      frames,
      product: brief.product,
      palette: { ...palette, ink: readableLetters(look.colour, palette.background, palette.ink) },
      safe,
      ...(textBox && { textBox }),
      scenes,
      captions: captionGroups(words, fps, frames),
      // The words' own place may be up there.
      ...(place === 'top' && !box && { captionsOnTop: true }),
      font: { family: font.family, weight: font.weight, width: font.width },
      look: look.look,
      capitals: look.capitals,
    },
  }
}
