/*
 * Runs small made-up layouts through buildReelProps and compares the drawn shots and captions with
 * worked numbers. The tests share one shot, one figure and one set of settings, and spread changes
 * over copies of them. Text widths and painting brightness come from plain functions, so no font
 * or image is loaded.
 */
import { expect, test } from 'vitest'
import type { LayoutFigure, LayoutShot } from './reel-layout.ts'
import { buildReelProps, type ReelParts, shownCamera } from './reel-props.ts'

const settings: ReelParts['settings'] = {
  captionStyle: 'sky',
  inputs: { layout: '', timings: '', voice: '', plates: '' },
  width: 1080,
  height: 1920,
  fps: 30,
  safe: { left: 140, right: 880, top: 340, bottom: 1380 },
  caption: { size: 44, line: 58, tracking: 0 },
  heights: { hero: 0.15, other: 0.85, child: 0.6 },
  fit: { groundSit: {}, turns: {}, awayMin: 0.07, figMin: 0.11 },
  veil: { from: 0.06, full: 0.22 },
  loudness: -14,
  maxTruePeak: -1,
  maxMegabytes: 100,
}
/**
 * Its height of 0.1 is below the hero's least height of 0.15, so raising shows in the results, and
 * its black scarf is there to be taken away.
 */
const figure: LayoutFigure = {
  role: 'a baker',
  pose: 'stand',
  to: 'stand',
  at: 0.5,
  x: 0.5,
  height: 0.1,
  facing: 1,
  child: false,
  accents: [{ kind: 'scarf', color: '#000000' }, { kind: 'hat' }],
}
const shot: LayoutShot = {
  frames: 60,
  plate: 'a.png',
  camera: 'locked',
  figures: [],
  life: [],
  captionY: 0.3,
  fitted: false,
  paintedIn: false,
  coverBoxes: [],
}
const word = (text: string, start: number, end: number) => ({ word: text, start, end })

/**
 * Since `more` is spread last, a test can replace any part, settings included.
 */
const propsOf = (shots: readonly LayoutShot[], more: Partial<ReelParts> = {}) =>
  buildReelProps({
    settings,
    layout: { shots },
    words: [],
    // Half the size for each character: "Rain." at size 44 measures 5 * 44 / 2 = 110 pixels.
    width: (text, size) => (text.length * size) / 2,
    plateLight: () => 0.5,
    ...more,
  })

test('figures are raised to sizes that can be made out, and only the hero wears a scarf', () => {
  // Sizing and scarf pick their hero differently. Sizing takes the first role that contains
  // "hero", here the child, which gets 0.15 while the others get 0.15 * 0.85 = 0.1275. The scarf
  // skips "hero's" and goes to the third figure.
  const figures = [
    figure,
    { ...figure, role: "the hero's child", child: true, height: 0.05 },
    { ...figure, role: 'The Hero' },
  ]
  const [first] = propsOf([{ ...shot, figures }]).shots
  const red = { kind: 'scarf', color: '#b5452b' }
  expect(first?.figures).toMatchObject([
    { height: 0.1275, accents: [{ kind: 'hat' }], y: 0.84, view: 0 },
    { height: 0.15, accents: [{ kind: 'hat' }] },
    { height: 0.1275, accents: [red, { kind: 'hat' }] },
  ])
  // A fitted shot keeps its heights and gets no view, as it skips both raising and fitting; y
  // still falls back to 0.84.
  const [fitted, paintedIn] = propsOf([
    { ...shot, figures, fitted: true },
    { ...shot, figures, paintedIn: true },
  ]).shots
  expect(fitted?.figures[0]).toMatchObject({ height: 0.1, y: 0.84 })
  expect(fitted?.figures[0]).not.toHaveProperty('view')
  expect(paintedIn?.figures).toEqual([])
})

test('captions keep the painting behind them calm, on both sides of a cut', () => {
  // Each shot lasts 60 frames, so the first caption, 30 to 111, spans the cut at 60. The second
  // starts at frame 270, past the end at 180, so it falls to the last shot and is kept one frame
  // long.
  const words = [word('Rain.', 1, 2.5), word('Snow.', 9, 9.2)]
  const asked: number[] = []
  const props = propsOf([shot, { ...shot, captionY: 0.5 }, shot], {
    words,
    // Shade is (light - 0.35) / 0.3, held within 0 and 1: 0.5 gives 0.5, and 0.9 gives 1.
    plateLight: index => {
      asked.push(index)
      return index === 0 ? 0.5 : 0.9
    },
  })
  const [rain, snow] = props.captions
  expect(rain).toMatchObject({ from: 30, to: 111, y: 0.3, shade: 0.5 })
  expect(snow).toMatchObject({ from: 270, to: 271, shade: 1 })
  expect(asked).toEqual([0, 2])
  const calm = rain && { x: rain.x, y: rain.top, w: rain.w, h: rain.h }
  expect(props.shots.map(each => each.calm)).toEqual([calm, calm, undefined])
})

test('a word cloud has its own zone, and veils busy paintings', () => {
  const cloud = { ...settings, captionStyle: 'word_cloud' as const }
  const props = propsOf([shot, shot], { settings: cloud, plateBusy: index => index / 2 })
  const calm = { x: 140, y: 340, w: 740, h: 600 }
  expect(props).toMatchObject({
    show_captions: false,
    shots: [
      { calm, veil: 0 },
      { calm, veil: 0.5 },
    ],
  })
})

test('living details are drawn where they can be', () => {
  const life = [
    { kind: 'steam', x: 0.5 },
    { kind: 'mist', where: 'far' },
    { kind: 'glow', x: 0.5, y: 0.4, w: 0.1 },
  ]
  // The steam has no y, so it is dropped; the mist needs no point, but loses `where`, which is not
  // drawn.
  expect(propsOf([{ ...shot, life }]).shots[0]?.life).toEqual([{ kind: 'mist' }, life[2]])
})

test('a painting that holds its figures is never still', () => {
  const painted = { ...shot, paintedIn: true }
  // Index 4 wraps round to the first of the four moves.
  expect([0, 1, 2, 3, 4].map(index => shownCamera(painted, index))).toEqual([
    'push',
    'drift_left',
    'push',
    'drift_right',
    'push',
  ])
  expect(shownCamera({ ...painted, camera: 'drift_right' }, 0)).toBe('drift_right')
  expect(shownCamera(shot, 1)).toBe('locked')
})
