import { clamp } from '../../core/clamp.ts'
import { isNumber, isOneOf } from '../../core/parsed.ts'
import { roundHalfEven, roundTo2 } from '../../core/rounding.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import { DEFAULT_Y, fitToFrame } from './figure-fitting.ts'
import {
  type CaptionRules,
  captionBox,
  type ReelCaptionBox,
  type SentenceCaption,
  sentenceCaptions,
  type TextWidth,
} from './reel-captions.ts'
import {
  type FigureWalk,
  type FittedValues,
  type LayoutFigure,
  type LayoutShot,
  type LifeDetail,
  POINT_LIFE,
  type ReelLayout,
} from './reel-layout.ts'
import type { StorybookRenderSettings } from './storybook-render.ts'

/** A box of the frame, in pixels. */
export type FrameBox = Readonly<Record<'x' | 'y' | 'w' | 'h', number>>

/** A figure as it is drawn; places and heights are shares of the frame. */
export type FigureProps = Pick<
  LayoutFigure,
  'role' | 'pose' | 'to' | 'at' | 'x' | 'height' | 'facing' | 'child' | 'accents'
> & { readonly y: number; readonly walk?: Required<FigureWalk> } & FittedValues

type LifeProps = { readonly kind: string } & Partial<FrameBox>

/** A shot as it is drawn; its times are frames. */
export type ShotProps = {
  readonly from: number
  readonly frames: number
  readonly plate: string | null
  readonly camera: string
  readonly figures: readonly FigureProps[]
  readonly life: readonly LifeProps[]
  readonly depth?: string
  /** The part of the painting that stays calm behind words. */
  readonly calm?: FrameBox
  /** How strongly the painting is veiled under a word cloud, from 0 to 1. */
  readonly veil?: number
}

export type CaptionProps = ReelCaptionBox & {
  readonly from: number
  readonly to: number
  readonly text: string
  /** The share of the frame's height at which it was placed. */
  readonly y: number
  /** From 0 on a dark painting to 1 on a bright one. */
  readonly shade: number
}

/** All that the "Reel" composition is drawn from. */
export type ReelProps = {
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly frames: number
  readonly shots: readonly ShotProps[]
  readonly captions: readonly CaptionProps[]
  readonly show_captions: boolean
}

export type ReelParts = {
  readonly settings: StorybookRenderSettings
  readonly layout: ReelLayout
  readonly words: readonly HeardWord[]
  /** Measures the caption font. */
  readonly width: TextWidth
  /** How bright a shot's painting is around a caption, from 0 to 1. */
  readonly plateLight: (shot: number, box: ReelCaptionBox) => number
  /** How strongly a shot's painting is veiled. */
  readonly plateBusy?: (shot: number) => number
}

const HERO_SCARF = { kind: 'scarf', color: '#b5452b' } as const
/** The hero, but not the hero's mother or dog. */
const NAMED_HERO = /\bhero\b(?!\s*['’]s)/i
const PAINTED_IN_CAMERAS = ['push', 'drift_left', 'push', 'drift_right'] as const
const WORD_CLOUD_ZONE_HEIGHT = 600
const SHADE_FROM = 0.35
const SHADE_SPAN = 0.3

/** Builds what a Reel is drawn from. It throws when a caption cannot fit. */
export function buildReelProps({
  settings,
  layout,
  words,
  width,
  plateLight,
  plateBusy = () => 0,
}: ReelParts): ReelProps {
  const { fps, height, safe, caption: type } = settings
  const shots = layout.shots.map((shot, index) => {
    const from = layout.shots.slice(0, index).reduce((sum, { frames }) => sum + frames, 0)
    return shotProps(shot, index, from, settings)
  })
  const frames = shots.reduce((sum, shot) => sum + shot.frames, 0)
  const rules: CaptionRules = { height, safe, ...type }
  const captions = sentenceCaptions(words, frames / fps, rules, width).map(caption => {
    const { from, to } = captionFrames(caption, fps, frames)
    const containing = shots.findIndex(shot => from >= shot.from && from < shot.from + shot.frames)
    const index = containing < 0 ? shots.length - 1 : containing
    const y = layout.shots[index]?.captionY ?? 0
    const box = captionBox(caption.text, y, rules, width)
    return { from, to, text: caption.text, y, ...box, shade: shadeOf(plateLight(index, box)) }
  })
  const isSky = settings.captionStyle === 'sky'
  return {
    width: settings.width,
    height,
    fps,
    frames,
    shots: shots.map((shot, index) =>
      isSky
        ? { ...shot, ...calmBehind(captions, shot) }
        : { ...shot, calm: wordCloudZone(settings), veil: plateBusy(index) },
    ),
    captions,
    show_captions: isSky,
  }
}

/** The camera that a shot is drawn with: a painting that holds its figures never stands still. */
export function shownCamera({ paintedIn, camera }: LayoutShot, index: number): string {
  return (paintedIn && camera === 'locked' && PAINTED_IN_CAMERAS[index % PAINTED_IN_CAMERAS.length]) || camera
}

/** Where the word cloud stands. */
export function wordCloudZone({ safe }: Pick<StorybookRenderSettings, 'safe'>): FrameBox {
  return { x: safe.left, y: safe.top, w: safe.right - safe.left, h: WORD_CLOUD_ZONE_HEIGHT }
}

function shotProps(
  shot: LayoutShot,
  index: number,
  from: number,
  { heights, fit }: StorybookRenderSettings,
): ShotProps {
  const figures = shot.fitted ? shot.figures : fitToFrame(readableSizes(shot.figures, heights), fit)
  const named = figures.findIndex(({ role }) => NAMED_HERO.test(role))
  return {
    from,
    frames: shot.frames,
    plate: shot.plate,
    camera: shownCamera(shot, index),
    figures: shot.paintedIn
      ? []
      : figures.map((figure, place) => figureProps(figure, place === Math.max(0, named))),
    life: shot.life.flatMap(lifeProps),
    ...(shot.depth !== undefined && { depth: shot.depth }),
  }
}

/** Raises figures to heights at which they can be made out. */
function readableSizes(
  figures: readonly LayoutFigure[],
  least: StorybookRenderSettings['heights'],
): readonly LayoutFigure[] {
  const hero = figures.find(({ role }) => role.toLowerCase().includes('hero'))
  const heroHeight = Math.max(hero?.height ?? 0, least.hero)
  return figures.map(figure => {
    const share = figure.child ? least.child : least.other
    return { ...figure, height: figure === hero ? heroHeight : Math.max(figure.height, heroHeight * share) }
  })
}

function figureProps(figure: LayoutFigure, isHero: boolean): FigureProps {
  const { role, pose, to, at, x, y = DEFAULT_Y, height, facing, child, walk_to: walk } = figure
  const accents = figure.accents.filter(({ kind }) => kind !== HERO_SCARF.kind)
  return {
    role,
    pose,
    to,
    at,
    x,
    y,
    height,
    facing,
    child,
    accents: isHero ? [HERO_SCARF, ...accents] : accents,
    ...(walk && { walk: { x: walk.x, y: walk.y ?? y, height: walk.height ?? height } }),
    ...figure.fitted,
  }
}

/** A living detail as it is drawn; one that rises from a point needs the point. */
function lifeProps({ kind, x, y, w, h }: LifeDetail): readonly LifeProps[] {
  if (isOneOf(POINT_LIFE, kind) && !(isNumber(x) && isNumber(y))) return []
  return [
    {
      kind,
      ...(isNumber(x) && { x }),
      ...(isNumber(y) && { y }),
      ...(isNumber(w) && { w }),
      ...(isNumber(h) && { h }),
    },
  ]
}

function captionFrames(
  { start, end }: SentenceCaption,
  fps: number,
  frames: number,
): { readonly from: number; readonly to: number } {
  const from = roundHalfEven(start * fps)
  return { from, to: Math.max(from + 1, Math.min(frames, roundHalfEven(end * fps))) }
}

function shadeOf(light: number): number {
  return roundTo2(clamp((light - SHADE_FROM) / SHADE_SPAN, 0, 1))
}

/** The smallest box around all captions that a shot shows. */
function calmBehind(captions: readonly CaptionProps[], { from, frames }: ShotProps): Pick<ShotProps, 'calm'> {
  const shown = captions.filter(caption => from < caption.to && from + frames > caption.from)
  if (shown.length === 0) return {}
  const x = Math.min(...shown.map(caption => caption.x))
  const y = Math.min(...shown.map(caption => caption.top))
  const right = Math.max(...shown.map(caption => caption.x + caption.w))
  const bottom = Math.max(...shown.map(caption => caption.top + caption.h))
  return { calm: { x, y, w: right - x, h: bottom - y } }
}
