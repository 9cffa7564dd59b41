import type { PartKind } from '../blueprint/blueprint.ts'
import type { MeasuredBlueprint, MeasuredPart } from '../blueprint/measured-blueprint.ts'
import { clamp } from '../core/clamp.ts'
import { roundTo2 } from '../core/rounding.ts'
import type { SafeArea } from '../text-style/safe-area.ts'
import type { DrawingBox, DrawingMoment, DrawingThing } from './drawing-marks.ts'

export const DRAWING_SELF_CHECK = {
  /** A fainter thing is not looked at. */
  shownOpacity: 0.05,
  /** A thing covers letters only when both are at least this opaque. */
  coverOpacity: 0.3,
  clippedPixels: 1,
  edgePixels: 2,
  /** Two boxes cross when they overlap by more than this, both across and down. */
  overlapPixels: 6,
  most: { perRule: 4, total: 24 },
  moments: 40,
} as const

/** What a drawn page is judged against. */
export type DrawingFrame = Pick<MeasuredBlueprint, 'size' | 'safe' | 'fps'> & {
  readonly parts: readonly { readonly id: string; readonly kind: PartKind; readonly items: number }[]
}

export type DrawingFinding = {
  readonly rule: 'drawing' | 'unmarked' | 'mark' | 'edge' | 'safe' | 'clipped' | 'over'
  readonly frame: number
  readonly seconds: number
  readonly part?: string
  /** From 0. */
  readonly item?: number
  readonly problem: string
  readonly fix: string
}

/** A finding at one moment. Of those with the same key, only the first is told. */
type Found = Omit<DrawingFinding, 'frame' | 'seconds'> & { readonly key: string }

/** The letters of one line of a Part at one moment. */
type WordsGroup = {
  readonly key: string
  readonly name: string
  readonly place: Pick<DrawingFinding, 'part' | 'item'>
  readonly members: DrawingThing[]
}

const NO_DRAWING: Found = {
  key: 'drawing',
  rule: 'drawing',
  problem: 'The page marks no Drawing: no element carries data-drawing, so nothing it draws can be measured.',
  fix: 'Mark the element the Drawing is drawn in with data-drawing, and every thing in it with the Part it draws (data-part).',
}

/** The frames worth measuring, rising: the middle of every item, and of a line once all its words are there. */
export function drawingMoments({ parts, frames }: MeasuredBlueprint): readonly number[] {
  const middles = parts.flatMap(middlesOf).map(frame => clamp(frame, 0, Math.max(0, frames - 1)))
  const sorted = [...new Set(middles)].sort((one, other) => one - other)
  const most = DRAWING_SELF_CHECK.moments
  if (sorted.length <= most) return sorted
  const places = Array.from({ length: most }, (_, k) => Math.round((k * (sorted.length - 1)) / (most - 1)))
  return sorted.filter((_, place) => places.includes(place))
}

export function drawingFrame({ size, safe, fps, parts }: MeasuredBlueprint): DrawingFrame {
  return { size, safe, fps, parts: parts.map(({ id, kind, items }) => ({ id, kind, items: items.length })) }
}

export function drawingFindings(
  drawn: DrawingFrame,
  moments: readonly DrawingMoment[],
): readonly DrawingFinding[] {
  const findings = new Map<string, DrawingFinding>()
  for (const moment of moments) {
    const seconds = roundTo2(moment.frame / drawn.fps)
    for (const { key, ...found } of judge(moment, drawn, `${seconds.toFixed(2)} s`)) {
      if (!findings.has(key)) findings.set(key, { ...found, frame: moment.frame, seconds })
    }
  }
  return limitFindings([...findings.values()])
}

/** The first few findings of each rule, and only so many in all. */
export function limitFindings<Finding extends { readonly rule: string }>(
  findings: readonly Finding[],
): readonly Finding[] {
  const { perRule, total } = DRAWING_SELF_CHECK.most
  return findings
    .filter(
      ({ rule }, place, all) => all.slice(0, place).filter(other => other.rule === rule).length < perRule,
    )
    .slice(0, total)
}

/** Whether two boxes overlap by more than a touch, both across and down. */
export function boxesCross(one: DrawingBox, other: DrawingBox): boolean {
  const across = Math.min(one[0] + one[2], other[0] + other[2]) - Math.max(one[0], other[0])
  const down = Math.min(one[1] + one[3], other[1] + other[3]) - Math.max(one[1], other[1])
  return Math.min(across, down) > DRAWING_SELF_CHECK.overlapPixels
}

/** How far a box reaches out of a frame on its worst side; below 0 when it lies inside. */
export function pastFrame(box: DrawingBox, [width, height]: readonly [number, number]): number {
  return pastMargin(box, { left: 0, top: 0, right: width, bottom: height })
}

/** How far a box reaches out of an area on its worst side; below 0 when it lies inside. */
export function pastMargin([left, top, width, height]: DrawingBox, area: SafeArea): number {
  return Math.max(area.left - left, area.top - top, left + width - area.right, top + height - area.bottom)
}

function middlesOf(part: MeasuredPart): readonly number[] {
  if (part.kind === 'sound') return []
  if (part.kind !== 'words') return part.items.map(({ from, to }) => Math.floor((from + to) / 2))
  return part.items.map(({ from, to, words }) => {
    const lastArrival = Math.max(from, ...words.map(word => word.from ?? from))
    return Math.floor((lastArrival + to) / 2)
  })
}

function judge(
  { drawing, things, over }: DrawingMoment,
  drawn: DrawingFrame,
  when: string,
): readonly Found[] {
  if (!drawing) return [NO_DRAWING]
  const shown = things.filter(({ opacity }) => opacity >= DRAWING_SELF_CHECK.shownOpacity)
  const marks = shown.map(thing => markFinding(thing, drawn, when))
  const wellMarked = shown.filter((_, place) => !marks[place])
  const texts = wellMarked.filter(({ kind }) => kind === 'text')
  const isWords = ({ words, part }: DrawingThing) =>
    words || drawn.parts.some(({ id, kind }) => id === part && kind === 'words')
  const groups = wordsGroups(texts.filter(thing => isWords(thing) && thing.ink))
  return [
    ...marks.filter(found => found !== undefined),
    ...texts.filter(thing => !isWords(thing)).map(lettersFinding),
    ...groups.flatMap(group => [...placeFindings(group, drawn, when), ...clipFindings(group, when)]),
    ...over.flatMap(([front, behind]) => coverFindings(things[front], things[behind], groups, when)),
  ]
}

function markFinding(
  { label, part, item }: DrawingThing,
  { parts }: DrawingFrame,
  when: string,
): Found | undefined {
  if (part === null) {
    return {
      key: `unmarked ${label}`,
      rule: 'unmarked',
      problem: `${label} is drawn at ${when} with no mark: no data-part says which Part of the Blueprint it is, so it cannot be measured, and a thing that cannot be measured fails.`,
      fix: `Mark ${label} (or the element around it) with data-part and the id of the Part it draws, or stop drawing it.`,
    }
  }
  const named = parts.find(({ id }) => id === part)
  if (!named || named.kind === 'sound') {
    const ids = parts.filter(({ kind }) => kind !== 'sound').map(({ id }) => `"${id}"`)
    const why = named ? 'which is a sound and draws nothing' : 'which the Blueprint does not have'
    return {
      key: `part ${part}`,
      rule: 'mark',
      part,
      problem: `${label} is marked as Part "${part}", ${why}.`,
      fix: `Mark ${label} with the id of the Part it draws: ${ids.join(', ')}.`,
    }
  }
  if (item === null || (/^\d+$/.test(item) && Number(item) < named.items)) return undefined
  const count = named.items === 1 ? 'one item' : `${named.items} items`
  return {
    key: `item ${part} ${item}`,
    rule: 'mark',
    part,
    problem: `${label} is marked as item "${item}" of Part "${part}", which has ${count} (counted from 0).`,
    fix: `Mark ${label} with the index of its item in Part "${part}", from 0, or leave data-item out for what the Part draws as a whole.`,
  }
}

function lettersFinding({ label, part }: DrawingThing): Found {
  return {
    key: `letters ${label}`,
    rule: 'unmarked',
    part: part ?? undefined,
    problem: `${label} draws letters in Part "${part}", which is not a words Part, and they are not marked as words, so they cannot be measured.`,
    fix: `Mark the letters of ${label} with data-words, or set them in a words Part.`,
  }
}

function wordsGroups(words: readonly DrawingThing[]): readonly WordsGroup[] {
  const groups = new Map<string, WordsGroup>()
  for (const thing of words) {
    const part = thing.part ?? undefined
    const item = thing.item === null ? undefined : Number(thing.item)
    const key = `${part} ${item ?? thing.label}`
    const name = `${item === undefined ? 'words' : `line ${item + 1}`} of Part "${part}"`
    const group = groups.get(key) ?? { key, name, place: { part, item }, members: [] }
    group.members.push(thing)
    groups.set(key, group)
  }
  return [...groups.values()]
}

function placeFindings(
  { key, name, place, members }: WordsGroup,
  { size, safe }: DrawingFrame,
  when: string,
): Found[] {
  const inks = members.flatMap(({ ink }) => (ink ? [ink] : []))
  const offFrame = Math.max(...inks.map(ink => pastFrame(ink, size)))
  const unsafe = Math.max(...inks.map(ink => pastMargin(ink, safe)))
  const move = `Move the ${name} inside the safe area (${safe.left} to ${safe.right} px across, ${safe.top} to ${safe.bottom} px down), or set it smaller`
  if (offFrame > DRAWING_SELF_CHECK.edgePixels) {
    const problem = `The ${name} is off the frame by ${pixels(offFrame)} at ${when}: part of it is cut by the frame's edge.`
    return [{ key: `edge ${key}`, rule: 'edge', ...place, problem, fix: `${move} or on more rows.` }]
  }
  if (unsafe <= DRAWING_SELF_CHECK.edgePixels) return []
  const problem = `The ${name} is ${pixels(unsafe)} outside the safe area at ${when}, where a platform's buttons and captions can cover it.`
  return [{ key: `safe ${key}`, rule: 'safe', ...place, problem, fix: `${move}.` }]
}

function clipFindings({ key, name, place, members }: WordsGroup, when: string): Found[] {
  const clipped = Math.max(...members.map(member => member.clipped))
  if (clipped <= DRAWING_SELF_CHECK.clippedPixels) return []
  const problem = `Letters of the ${name} are cut off by ${pixels(clipped)} by the box that holds them at ${when}.`
  const fix = `Make the box of the ${name} big enough for its letters (or the words smaller), so that no letter is clipped.`
  return [{ key: `clipped ${key}`, rule: 'clipped', ...place, problem, fix }]
}

function coverFindings(
  front: DrawingThing | undefined,
  behind: DrawingThing | undefined,
  groups: readonly WordsGroup[],
  when: string,
): Found[] {
  if (!front || !behind || Math.min(front.opacity, behind.opacity) < DRAWING_SELF_CHECK.coverOpacity)
    return []
  const under = groups.find(({ members }) => members.includes(behind))
  const other = groups.find(({ members }) => members.includes(front))
  if (!under || other === under) return []
  const found = { rule: 'over', ...under.place } as const
  if (other) {
    const problem = `The ${other.name} and the ${under.name} are drawn over each other at ${when}.`
    const fix = `Show the ${other.name} and the ${under.name} one after the other, or in separate places.`
    return [{ ...found, key: `over ${[under.key, other.key].sort().join(' | ')}`, problem, fix }]
  }
  const thing = front.part === null ? front.label : `${front.label} (Part "${front.part}")`
  const problem = `${thing} is drawn over the ${under.name} at ${when}: nothing may cover words.`
  const fix = `Move ${front.label} out of the way of the ${under.name}, put it behind the words, or show them one after the other.`
  return [{ ...found, key: `over ${under.key} ${front.label}`, problem, fix }]
}

function pixels(distance: number): string {
  return `${Math.round(distance * 10) / 10} px`
}
