import { clamp } from '../../core/clamp.ts'
import { milliseconds } from '../../core/rounding.ts'
import {
  type LinePlan,
  LYRIC_ACCENTS,
  type LyricMotion,
  type PlannedLine,
} from '../../footage/lyric/lyric-plan.ts'
import type { LyricRenderSettings } from '../../footage/lyric/lyric-render.ts'
import { SOURCES_FILES } from '../../footage/lyric/lyric-sources.ts'
import {
  LYRIC_INK,
  LYRIC_MEASURE,
  lyricFontSize,
  lyricRowBreak,
  type TypeFit,
} from '../../footage/lyric/lyric-type.ts'
import { lyricWordKey } from '../../footage/lyric/lyric-words.ts'
import { wordsOfLine } from '../../footage/lyric/lyrics.ts'
import type { DrawnFont } from '../../text-style/post-fonts.ts'
import { writtenDirection } from '../../text-style/reading-direction.ts'
import { unbrokenWords } from '../../text-style/reading-order.ts'
import { BOX_EXTRA_EM, type TextLook } from '../../text-style/text-look.ts'
import { allowedMove, textBoxArea } from '../../text-style/text-place.ts'
import {
  type BeatShot,
  lyricShots,
  PLATFORM_SAFE_SHARE,
  type ShotCutterInput,
  SLOW_RATE,
} from '../../timings/shots/beat-shots.ts'
import { type DrawnTextStyle, drawnTextStyle } from '../drawn-text-style.ts'

/** How long a line is on before its first word. */
export const LINE_LEAD_FRAMES = 6

/** A line as it is drawn; times are frames of the clip, and places and sizes pixels. */
export type LyricLineProps = {
  readonly n: number
  readonly motion: LyricMotion
  readonly dir: 'ltr' | 'rtl'
  readonly from: number
  readonly to: number
  /** The line's centre; without an x it stands in the middle. */
  readonly y: number
  readonly x?: number
  readonly width: number
  readonly size: number
  readonly lineHeight: number
  readonly words: readonly { readonly text: string; readonly at: number; readonly emphasis: boolean }[]
  /** How many words the first of two rows holds. */
  readonly firstRow?: number
}

/** All that the "Lyrics" composition is drawn from. */
export type LyricProps = {
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly frames: number
  readonly footage: string
  readonly footageFrames: number
  /** The frame of the footage that the clip starts with. */
  readonly footageFrom: number
  readonly shots?: readonly BeatShot[]
  readonly accent: string
  readonly lines: readonly LyricLineProps[]
  readonly font: DrawnFont
  readonly ink: string
  readonly look: TextLook
  readonly capitals: boolean
}

/** What is drawn. The footage is cut on the song's beat when that is known. */
export type LyricParts = {
  readonly render: Omit<LyricRenderSettings, 'inputs' | 'loudness' | 'maxTruePeak'>
  readonly plan: LinePlan
  readonly footageFrames: number
  /** The footage shows the song's own moment, though it may end a little before. */
  readonly playsThrough?: boolean
  /** How long the one take is that the Post shows. The footage repeats a shorter one than the Post. */
  readonly takeFrames?: number | undefined
} & Partial<Omit<ShotCutterInput, 'fps' | 'frames' | 'footageFrames'>>

type LyricStyle = DrawnTextStyle<LyricMotion>

/** Where lines stand, and the room that they have. */
type Room = {
  readonly width: number
  readonly height?: number
  /** The centre of the person's own text box. */
  readonly centre?: { readonly x: number; readonly y: number }
}

const LINE_HOLD_FRAMES = 12
const LAST_WORD_MIN_FRAMES = 14
export const WORD_SETTLE_FRAMES = 12
export const STRESSED_EM = 1.1
/** Keeps a number of frames that is whole but for its rounding from going up by one. */
const ROUNDING = 1e-6

export function buildLyricProps(parts: LyricParts, style: LyricStyle = drawnTextStyle('lyric')): LyricProps {
  const { render, plan, footageFrames, takeFrames = footageFrames, beats, slowShare } = parts
  const { width, height, fps } = render
  const frames = Math.max(1, Math.ceil(plan.seconds * fps - ROUNDING))
  const inSong = Math.max(0, Math.round(plan.start * fps))
  const footageFrom = parts.playsThrough || inSong + frames <= takeFrames ? inSong : 0
  const onBeat = beats ? lyricShots({ ...parts, beats, fps, frames }) : []
  const isSlow = slowShare === 1 || (parts.takeFrames !== undefined && frames > takeFrames)
  const shots = onBeat.length === 0 && isSlow ? slowTake(frames, takeFrames) : onBeat
  const text = plan.lines.map(line => line.text).join(' ')
  return {
    width,
    height,
    fps,
    frames,
    footage: SOURCES_FILES.footage,
    footageFrames,
    footageFrom,
    ...(shots.length > 0 && { shots }),
    accent: LYRIC_ACCENTS[plan.accent],
    lines: plan.lines.map((line, index) => {
      const next = plan.lines.slice(index + 1).find(({ zone }) => style.box || zone === line.zone)
      const dir = writtenDirection(line.text, text)
      return { ...lineProps(line, next, index, frames, render, style), dir }
    }),
    font: style.font,
    ink: style.look.colour ?? LYRIC_INK,
    look: style.look.look,
    capitals: style.look.capitals,
  }
}

/** The second of the clip that makes its cover: when the first line's words have settled. */
export function lyricCoverSeconds({ lines: [line], fps }: Pick<LyricProps, 'lines' | 'fps'>): number {
  if (!line) return 0
  const lastWord = Math.max(line.from, ...line.words.map(({ at }) => at))
  return milliseconds(Math.min(lastWord + WORD_SETTLE_FRAMES, line.to - 1) / fps)
}

/** What is slow from start to end is so without a beat to cut on, too, and so is a take that would end too soon. */
function slowTake(frames: number, footageFrames: number): readonly BeatShot[] {
  return Math.ceil(frames * SLOW_RATE) <= footageFrames
    ? [{ from: 0, footageFrom: 0, rate: SLOW_RATE, framing: { zoom: [1, 1.08], x: 50, y: 50 } }]
    : []
}

function lineProps(
  line: PlannedLine,
  next: PlannedLine | undefined,
  index: number,
  frames: number,
  render: LyricParts['render'],
  { font, moves, look, box }: LyricStyle,
): Omit<LyricLineProps, 'dir'> {
  const { width, height, centre } = roomOf(render, box)
  const stressed = new Set(line.emphasis.map(lyricWordKey))
  const isStressed = (word: string) => stressed.has(lyricWordKey(word))
  const firstRow = rowBreakOf(line.words.map(({ word }) => word))
  const written = wordsOfLine(line)
  const fit: TypeFit = {
    fontWidth: font.width,
    ...(font.hebrewWidth !== undefined && { hebrewWidth: font.hebrewWidth }),
    scale: look.scale,
    extraEm: look.look === 'box' ? BOX_EXTRA_EM : 0,
  }
  const { from, to, starts } = lineTimes(line, next, frames, render.fps)
  return {
    n: line.n,
    motion: allowedMove(line.motion, moves, index),
    from,
    to,
    y: Math.round(centre?.y ?? render.look.zones[line.zone] * render.height),
    ...(centre && { x: Math.round(centre.x) }),
    width,
    size: lyricFontSize(
      written.map(word => (isStressed(word) ? lengthened(word) : word)),
      LYRIC_MEASURE * width,
      render.look,
      fit,
      height,
      written.length === line.words.length ? firstRow : undefined,
    ),
    lineHeight: render.look.lineHeight,
    words: line.words.map(({ word }, place) => ({
      text: word,
      at: starts[place] ?? from,
      emphasis: isStressed(word),
    })),
    ...(firstRow !== undefined && { firstRow }),
  }
}

function roomOf({ width, height, look }: LyricParts['render'], box: LyricStyle['box']): Room {
  if (!box) return { width: width - 2 * Math.max(look.safeX, Math.round(width * PLATFORM_SAFE_SHARE)) }
  const { left, right, top, bottom } = textBoxArea(box, width, height)
  return {
    width: right - left,
    height: bottom - top,
    centre: { x: (left + right) / 2, y: (top + bottom) / 2 },
  }
}

/** When a line is on and its words come. The next line ends it, but not before its last word was seen. */
function lineTimes(line: PlannedLine, next: PlannedLine | undefined, frames: number, fps: number) {
  const frameOf = (seconds: number) => clamp(Math.round(seconds * fps), 0, frames - 1)
  const comesOn = ({ words, start }: PlannedLine) =>
    Math.max(0, frameOf(words[0]?.start ?? start) - LINE_LEAD_FRAMES)
  const from = comesOn(line)
  const starts = line.words.map(({ start }) => Math.max(from, frameOf(start)))
  const lastWordSeen = (starts.at(-1) ?? from) + LAST_WORD_MIN_FRAMES
  const heldUntil = Math.min(frameOf(line.end) + LINE_HOLD_FRAMES, next ? comesOn(next) : frames)
  return { from, to: Math.min(frames, Math.max(lastWordSeen, heldUntil)), starts }
}

/** How many words the first of two rows holds. */
function rowBreakOf(words: readonly string[]): number | undefined {
  const unbroken = unbrokenWords(words.join(' '))
  const first = lyricRowBreak(unbroken)
  return first && unbroken.slice(0, first).join(' ').split(' ').length
}

/** Pads a word with letters to the width that it has when it is stressed, for measuring. */
function lengthened(word: string): string {
  const letter = /\p{L}/u.exec(word)?.[0] ?? 'x'
  return word + letter.repeat(Math.ceil(word.length * (STRESSED_EM - 1)))
}
