import { toDecimals } from '../../core/rounding.ts'
import { type DrawingFrame, type Drawn, element, setAt, shownOn, styleText } from './general-drawing-frame.ts'

/** How long before its cut a burn begins, and how long after it the burn ends, in frames. */
const BEFORE = 10
const AFTER = 20

/** The sides that the light comes from, in turn: left, right, top and bottom. */
const SIDES = ['90deg', '270deg', '180deg', '0deg'] as const

/** A gradient's colours, each with its place in percent. */
export type Stops = readonly (readonly [colour: string, percent: number])[]

export const BURN_COLOURS = {
  glow: [
    ['rgba(255, 246, 220, 1)', 0],
    ['rgba(255, 190, 120, 0.95)', 28],
    ['rgba(255, 105, 40, 0.85)', 52],
    ['rgba(185, 30, 10, 0.55)', 75],
    ['transparent', 100],
  ],
  leak: [
    ['rgba(120, 190, 255, 0.55)', 0],
    ['rgba(140, 255, 170, 0.35)', 3],
    ['rgba(255, 140, 60, 0.8)', 7],
    ['rgba(255, 90, 30, 0.45)', 35],
    ['transparent', 70],
  ],
  wash: [
    ['#ffd9b0', 0],
    ['#ff9a5c', 55],
    ['#e8603a', 100],
  ],
} as const satisfies Record<string, Stops>

const GLOW = `radial-gradient(ellipse 75% 60% at var(--hx) var(--hy), ${stopsCss(BURN_COLOURS.glow)})`
const LEAK = stopsCss(BURN_COLOURS.leak)
const WASH = `linear-gradient(160deg, ${stopsCss(BURN_COLOURS.wash)})`

export function stopsCss(stops: Stops): string {
  return stops.map(([colour, percent]) => `${colour} ${percent}%`).join(', ')
}

/** The light of a burn so many frames after its cut; `undefined` outside it. */
export function burnLight(afterCut: number, seed: number) {
  return afterCut < -BEFORE || afterCut >= AFTER ? undefined : lightAt(afterCut + BEFORE, seed)
}

/** A light burn over the cut into a shot, which is never the first of its Part. */
export function burn(
  {
    key,
    part,
    item,
    cut,
  }: { readonly key: string; readonly part: string; readonly item: number; readonly cut: number },
  track: number,
  { blueprint: { fps, frames } }: DrawingFrame,
): Drawn {
  const id = `${key}-burn-${item}`
  const seed = item - 1
  const start = Math.max(0, cut - BEFORE)
  const length = Math.min(BEFORE + AFTER, frames - start)
  return {
    elements: [
      element(
        'div',
        {
          id,
          class: 'clip fill',
          'data-part': part,
          ...shownOn(track, { from: start, to: start + length }, fps),
          style: styleText({ 'z-index': track, 'pointer-events': 'none' }),
        },
        layers(id, seed),
      ),
    ],
    setUp: [],
    timeline: Array.from({ length: Math.max(0, length) }, (_, frame) => {
      const { glow, wash, x, y, noise } = lightAt(frame, seed)
      const at = start + frame
      return [
        setAt(`${id}-glow`, { opacity: glow, '--hx': `${x}%`, '--hy': `${y}%` }, at, fps),
        setAt(`${id}-wash`, { opacity: wash }, at, fps),
        setAt(`${id}-grain`, { opacity: toDecimals(0.35 * glow, 4) }, at, fps),
        setAt(`${id}-noise`, { attr: { seed: noise } }, at, fps),
      ]
    }).flat(),
  }
}

/** A value's place on a line through points; the inputs rise. */
export function interpolate(
  value: number,
  inputs: readonly number[],
  outputs: readonly number[],
  easing: (share: number) => number = share => share,
): number {
  const next = inputs.findIndex(input => value <= input)
  if (next <= 0) return (next === 0 ? outputs[0] : outputs.at(-1)) ?? 0
  const [from = 0, to = 0] = inputs.slice(next - 1)
  const [low = 0, high = 0] = outputs.slice(next - 1)
  return low + (high - low) * easing((value - from) / (to - from))
}

function layers(id: string, seed: number): string {
  const layer = (name: string, style: Readonly<Record<string, string>>, inside?: string) =>
    element('div', { id: `${id}-${name}`, class: 'fill', style: styleText({ ...style, opacity: 0 }) }, inside)
  const side = SIDES[seed % SIDES.length] ?? SIDES[0]
  return [
    layer('glow', {
      '--hx': '0%',
      '--hy': '0%',
      'mix-blend-mode': 'screen',
      background: `${GLOW}, linear-gradient(${side}, ${LEAK})`,
    }),
    layer('wash', { 'mix-blend-mode': 'screen', background: WASH }),
    layer('grain', { 'mix-blend-mode': 'overlay' }, grain(id)),
  ].join('')
}

function grain(id: string): string {
  const turbulence = element('feTurbulence', {
    id: `${id}-noise`,
    type: 'fractalNoise',
    baseFrequency: 0.9,
    numOctaves: 2,
    seed: 0,
  })
  const grey = element('feColorMatrix', { type: 'saturate', values: 0 })
  const filter = element('filter', { id: `${id}-filter` }, turbulence + grey)
  const painted = element('rect', { width: '100%', height: '100%', filter: `url(#${id}-filter)` })
  return element('svg', { width: '100%', height: '100%' }, filter + painted)
}

/** How strong the light of a burn is at one of its frames, and where its hot spot is, in percent. */
function lightAt(frame: number, seed: number) {
  const flicker = 0.85 + 0.15 * hash(frame, seed)
  const glow = interpolate(frame, [0, BEFORE - 2, BEFORE + 3, BEFORE + AFTER], [0, 1, 1, 0], inOutQuad)
  const wash = interpolate(frame, [BEFORE - 4, BEFORE, BEFORE + 5, BEFORE + 12], [0, 0.9, 0.9, 0])
  const travel = 45 * interpolate(frame, [0, BEFORE + AFTER], [0, 1])
  const along = 15 + ((41 * seed) % 70)
  const across = toDecimals(seed % 2 === 0 ? travel - 10 : 110 - travel, 4)
  const isFromSide = seed % SIDES.length < 2
  return {
    glow: toDecimals(glow * flicker, 4),
    wash: toDecimals(wash * flicker, 4),
    x: isFromSide ? across : along,
    y: isFromSide ? along : across,
    noise: Math.floor(hash(frame, seed + 7) * 1000),
  }
}

/** The same noise for the same numbers, from 0 to 1. */
function hash(a: number, b: number): number {
  const value = Math.sin(127.1 * a + 311.7 * b) * 43_758.5453
  return value - Math.floor(value)
}

function inOutQuad(share: number): number {
  return share < 0.5 ? 2 * share ** 2 : 1 - (2 - 2 * share) ** 2 / 2
}
