/*
 * Tests how a promo's plan, style and words become frame and pixel values, and how scene text is
 * sized. One small fixture of three scenes at 30 fps on a 1080 by 1920 frame feeds the builder
 * cases, and cases that need something else spread a changed copy over it, so no test alters what
 * another reads. The remaining cases call the sizing, caption and cover helpers directly. Expected
 * sizes come from real font measures, so a change of font data or size limits shows up here as
 * changed numbers.
 */
import { expect, test } from 'vitest'
import { drawnFont } from '../../text-style/post-fonts.ts'
import { DEFAULT_TEXT_STYLE } from '../../text-style/text-style.ts'
import { drawnTextStyle } from '../drawn-text-style.ts'
import type { TimedScenePlan } from './motion-promo-plan.ts'
import { buildPromoProps, type PromoParts, promoCoverSeconds, scriptOnVoice } from './motion-promo-props.ts'
import { scenePlanFitProblems, sceneSizes } from './motion-promo-sizes.ts'

const scene = {
  kind: 'feature',
  animation: 'rise',
  startWord: 0,
  headline: 'Less work',
  detail: 'Go',
} as const
/**
 * The cut at 3.33 s falls between frames (3.33 × 30 = 99.9), so the fixture also exercises
 * rounding.
 */
const plan: TimedScenePlan = {
  voiceSeconds: 8,
  seconds: 9.5,
  scenes: [
    { ...scene, kind: 'hook', start: 0, end: 3.33 },
    { ...scene, icon: 'bolt', start: 3.33, end: 6 },
    { ...scene, kind: 'cta', start: 6, end: 9.5 },
  ],
}
const dusk = { background: '#16131d', ink: '#f5f1e8', accent: '#ff6b57', onAccent: '#16131d' }
const parts: PromoParts = {
  render: {
    inputs: { brief: '', timings: '', plan: '', voice: '' },
    width: 1080,
    height: 1920,
    fps: 30,
    safe: { left: 120, right: 960, top: 220, bottom: 1500 },
    loudness: -14,
    maxTruePeak: -1,
    palettes: { dusk },
  },
  brief: { product: 'Lamp', mood: 'calm', lane: 'home', palette: 'dusk' },
  plan,
  words: [{ word: 'Less', start: 0.2, end: 0.5 }],
}
const styled = (style: object) => drawnTextStyle('promo', { ...DEFAULT_TEXT_STYLE, ...style })

test('scenes fill the promo from its first frame to its last', () => {
  // The scenes all ask for "rise", which this style does not list, so its two moves are dealt out
  // in turn: pop, wipe, pop. The colour is nearly that of the background, so the palette keeps its
  // own ink.
  const props = buildPromoProps(parts, styled({ colour: '#17131e', animations: ['pop', 'wipe'] }))
  expect(props).toMatchObject({
    value: {
      frames: 285,
      palette: dusk,
      scenes: [
        { kind: 'hook', animation: 'pop', from: 0, frames: 100, headlineSize: 140, detailSize: 60 },
        { animation: 'wipe', from: 100, frames: 80, icon: 'bolt' },
        { animation: 'pop', from: 180, frames: 105, detailSize: 56 },
      ],
      captions: [{ from: 6, frames: 21 }],
    },
  })
})

test('words that do not fit in the style are set in the own face, and then outside their box', () => {
  const long = {
    ...parts,
    plan: { ...plan, scenes: [{ ...scene, headline: 'Wonderfulness', start: 0, end: 9.5 }] },
  }
  // The box is placed by its centre: 540 − 432 / 2 gives the left edge of 324 expected below.
  const box = { x: 0.5, y: 0.5, width: 0.4, height: 0.2 }
  const wide = styled({ font: 'rubik-mono-one', look: 'outline', colour: '#ffffff' })
  const own = drawnFont('bricolage', 'promo')
  expect(buildPromoProps(long, wide)).toMatchObject({
    value: { font: own, look: 'plain', palette: { ink: '#ffffff' } },
  })
  // Here the own face fails inside the 432 pixel box too, so the third attempt drops the box and
  // uses the 840 pixels of the safe area.
  const boxed = buildPromoProps(long, { ...wide, box })
  expect(boxed).toMatchObject({ value: { font: own } })
  // A partial match would let an extra `textBox` pass, so its absence is checked separately.
  expect(boxed.ok && boxed.value).not.toHaveProperty('textBox')
  expect(buildPromoProps(parts, { ...wide, box })).toMatchObject({ value: { textBox: { left: 324 } } })
})

test('a palette that the render has no colours for draws nothing', () => {
  // "constructor" is a name that plain objects inherit, so a bare `palettes[name]` lookup would
  // find a function instead of reporting a missing palette.
  const brief = { ...parts.brief, palette: 'constructor' }
  expect(buildPromoProps({ ...parts, brief })).toEqual({
    ok: false,
    problems: ['The brief has palette "constructor", which the render has no colours for (it has dusk).'],
  })
})

test.each([
  ['Extraordinaryx', 740, { scale: 1 }, 76],
  ['Extraordinaryx', 740, { scale: 0.84 }, 84],
  ['Less work', 840, { scale: 1.16 }, 162],
  ['Less work', 840, { scale: 1, capitals: true }, 140],
])('the headline %j across %i pixels, set with %j, is %i pixels high', (headline, width, more, size) => {
  const measure = { width: 1, extraEm: 0, capitals: false, ...more }
  expect(sceneSizes({ kind: 'hook', headline }, 1, width, [], measure).headlineSize).toBe(size)
})

test('a plan whose words do not fit even in the own face is refused', () => {
  const stat = {
    ...scene,
    kind: 'stat',
    headline: '10,000',
    detail: 'Unquestionablynotbreakablewordshere',
  } as const
  // Scenes are numbered from 1 in messages, and the detail of a "stat" scene is called its label.
  expect(scenePlanFitProblems([scene, stat], 740)).toEqual([
    'Scene 2 has the label "Unquestionablynotbreakablewordshere", which does not fit the safe area at the smallest size: use shorter words.',
  ])
})

test("captions show the script's spelling where the voice speaks the script", () => {
  const heard = ['slow', 'tools', 'meet', 'lamp'].map((word, n) => ({ word, start: n, end: n + 0.5 }))
  expect(scriptOnVoice('Slow  tools?\nMeet Lamp.', heard).map(({ word }) => word)).toEqual([
    'Slow',
    'tools?',
    'Meet',
    'Lamp.',
  ])
  // `toBe` checks that the very same array comes back, not a copy of it.
  expect(scriptOnVoice('Something else was written here', heard)).toBe(heard)
  expect(scriptOnVoice('', heard)).toBe(heard)
})

test.each([
  [0, 3, 1],
  [0, 1.05, 0.95],
  [2, 2.05, 2],
])('the cover of a hook from %f to %f s is taken at %f s', (start, end, seconds) => {
  expect(promoCoverSeconds({ scenes: [{ ...scene, start, end }] })).toBe(seconds)
})
