/*
 * Picks the frames at which the film's words stand still, then judges how the words stand there.
 * `restFrames` gives the frame numbers; `restFindings` takes the moments measured on the page and
 * asks `atEdge`, `cutOff` and `overlaps` about each group that can be read. Those three return
 * keyed findings without a place, and the key lets a fault that lasts over many moments be told
 * once, at the first moment it is seen.
 */
import type { DrawingBox } from '../../drawing/drawing-marks.ts'
import { boxesCross, pastFrame } from '../../drawing/drawing-self-check.ts'
import { LAUNCH_FILM } from '../launch-film.ts'
import type { FilmScene, LaunchFilmSoundPlan } from '../sound/sound-plan.ts'
import { elementsOf, shownRuns } from './mark-findings.ts'
import { type FilmRole, type FilmTrace, LAUNCH_FILM_SELF_CHECK, type SelfCheckFinding } from './self-check.ts'
import { clockText, findingAt, pixelsText } from './self-check-text.ts'
import { restFrame } from './typed-findings.ts'

const { readableOpacity, coverOpacity, edgePixels, clippedPixels, safeMarginPixels, pillMarginPixels } =
  LAUNCH_FILM_SELF_CHECK
const MOST_RUNS = 3

/** Where the film's words stand on a frame at which they rest. */
export type RestMoment = {
  readonly seconds: number
  readonly groups: readonly RestGroup[]
  /** Everything else that is drawn and could cover them. */
  readonly others: readonly {
    readonly kind: 'media' | 'text'
    readonly label: string
    readonly opacity: number
    readonly box: DrawingBox
  }[]
}

export type RestGroup = {
  readonly role: FilmRole | 'typed'
  readonly label: string
  /**
   * Two limits apply to it: `readableOpacity` decides whether the group is judged, `coverOpacity`
   * whether it counts as covering another.
   */
  readonly opacity: number
  readonly box: DrawingBox
  /** The box of its letters. */
  readonly ink?: DrawingBox | null
  /** How far its letters pass the box that cuts them. */
  readonly clipped: number
  /** A line typed into the runtime's input. */
  readonly input?: boolean
}

/** Of the findings with one key, only the first in the film is told. */
type Found = Omit<SelfCheckFinding, 'seconds' | 'shot'> & { readonly key: string }

export function restFrames(
  trace: FilmTrace,
  plan: Pick<LaunchFilmSoundPlan, 'typed'>,
  fps: number,
): readonly number[] {
  // The middle of a run is furthest from the fades at its ends. `end` is taken as one past the
  // last frame: a run of 30 to 61 gives (30 + 61 - 1) / 2 = 45. An element that comes back often
  // is looked at in its first three runs only.
  const ofMarks = elementsOf(trace, 'heading', 'text', 'pill', 'toast', 'logo').flatMap(({ index }) =>
    shownRuns(trace, [index], readableOpacity)
      .slice(0, MOST_RUNS)
      .map(([from, end]) => Math.round((from + end - 1) / 2)),
  )
  // Lines and marks can rest on the same frame, which the set keeps once. The compare function is
  // needed because a plain `sort` would order the numbers as text, 100 before 20.
  return [...new Set([...plan.typed.map(line => restFrame(line, fps)), ...ofMarks])].sort(
    (one, other) => one - other,
  )
}

export function restFindings(
  moments: readonly RestMoment[],
  shots: readonly FilmScene[],
): readonly SelfCheckFinding[] {
  // The first finding under a key wins, so `moments` must come in time order for it to be the
  // earliest. Keys hold names and never the time; with the time in them each moment would repeat
  // the fault.
  const byKey = new Map<string, SelfCheckFinding>()
  for (const moment of moments) {
    const time = clockText(moment.seconds)
    // A logo is not judged itself, yet `overlaps` gets the whole moment, so a logo can still be
    // what covers a heading.
    const judged = moment.groups.filter(
      group => group.opacity >= readableOpacity && isInFront(group) && group.role !== 'logo',
    )
    for (const { key, ...found } of judged.flatMap(group => [
      ...atEdge(group, time),
      ...cutOff(group, time),
      ...overlaps(group, moment, time),
    ])) {
      if (!byKey.has(key)) byKey.set(key, { ...found, ...findingAt(shots, moment.seconds) })
    }
  }
  return [...byKey.values()]
}

function atEdge(group: RestGroup, time: string): readonly Found[] {
  const { width, height } = LAUNCH_FILM
  const name = nameOf(group)
  const box = judgedBox(group)
  const { x, y } = isPill(group) ? { x: pillMarginPixels, y: pillMarginPixels } : safeMarginPixels
  const margins = `at least ${x} px from the sides and ${y} px from the top and bottom`
  const off = pastFrame(box, [width, height])
  if (off > edgePixels) {
    return [
      {
        key: `off ${name}`,
        rule: 'safe',
        problem: `The ${name} is off the frame by ${pixelsText(off)} at ${time}: part of it is cut by the frame's edge.`,
        fix: group.input
          ? 'Land the camera\'s stop (the shot\'s "stops" in the film data) so that the whole input is inside the frame while it is typed into.'
          : `Move the ${name} inside the frame, ${margins}.`,
      },
    ]
  }
  // The side that lacks the most room is told, not the one nearest the edge. With margins of 100
  // and 60, a room of 80 on the left lacks 20 and one of 30 at the top lacks 30, so the top is
  // told. On a tie the earlier side in the list stays.
  const worst = [
    { margin: x, room: box[0] },
    { margin: y, room: box[1] },
    { margin: x, room: width - box[0] - box[2] },
    { margin: y, room: height - box[1] - box[3] },
  ].reduce((most, side) => (side.margin - side.room > most.margin - most.room ? side : most))
  // An input only has to be inside the frame, which the check above has settled; the margins do
  // not bind it.
  if (group.input || worst.margin - worst.room <= edgePixels) return []
  const keep = isPill(group) ? `${x} px (rule 12)` : `${x} px at the sides and ${y} px above and below`
  return [
    {
      key: `near ${name}`,
      rule: 'safe',
      problem: `The ${name} is only ${pixelsText(Math.max(0, worst.room))} from the frame's edge at ${time}; text keeps ${keep} from it.`,
      fix: `Move the ${name} in until it is ${margins}${isPill(group) ? ' (100 px for a pill or a toast), or scale it down' : ''}.`,
    },
  ]
}

function cutOff(group: RestGroup, time: string): readonly Found[] {
  if (group.clipped <= clippedPixels) return []
  const name = nameOf(group)
  return [
    {
      key: `clipped ${name}`,
      rule: 'clipped',
      problem: `Letters of the ${name} are cut off by ${pixelsText(group.clipped)} by the box that holds them at ${time}.`,
      fix: `Pad the box of the ${name} (a rolling word's slot too) so that no letter is clipped.`,
    },
  ]
}

function overlaps(group: RestGroup, { others, groups }: RestMoment, time: string): readonly Found[] {
  const name = nameOf(group)
  // The opacity is that of the thing on top: something faint enough may cross the words without a
  // finding.
  const covers = (opacity: number, box: DrawingBox) =>
    opacity >= coverOpacity && boxesCross(box, judgedBox(group))
  const byThings = others
    .filter(({ opacity, box }) => covers(opacity, box))
    .map(({ kind, label }) => ({
      key: `cover ${name}|${label}`,
      problem: `The ${name} is overlapped by ${kind === 'media' ? 'a picture' : 'other text'} ${label} at ${time}. Nothing may cover or sit on a heading, and a pill sits in empty space (one idea on screen at a time, rules 2 and 12).`,
      fix: `Move ${label} out of the way of the ${name}, or show them one after the other. A picture meant to sit behind the words is marked data-film="background".`,
    }))
  // Each of two crossing groups finds the other. Sorting the names gives both the same key, so
  // `restFindings` tells the pair once.
  const byPeers = groups
    .filter(other => other !== group && isInFront(other) && covers(other.opacity, judgedBox(other)))
    .map(other => {
      const peer = nameOf({ ...other, input: false })
      return {
        key: `both ${[name, nameOf(other)].sort().join('|')}`,
        problem: `The ${name} and the ${peer} overlap at ${time}.`,
        fix: `Show the ${name} and the ${peer} one after the other, or in separate places.`,
      }
    })
  return [...byThings, ...byPeers].map(found => ({ rule: 'overlap', ...found }))
}

/**
 * These names go into the keys too. A typed line outside the input and a marked heading with the
 * same label therefore share one name and one finding.
 */
function nameOf({ role, label, input }: RestGroup): string {
  if (role !== 'typed') return `${role} ${label}`
  return input ? `typed text ${label}` : `heading ${label}`
}

function judgedBox(group: RestGroup): DrawingBox {
  // Words are judged by their letters, since their box may be far wider than what is seen. A
  // pill's own shape is seen, so its box counts.
  return isPill(group) ? group.box : (group.ink ?? group.box)
}

function isPill({ role }: RestGroup): boolean {
  return role === 'pill' || role === 'toast'
}

function isInFront({ role }: RestGroup): boolean {
  return role !== 'caret' && role !== 'background'
}
