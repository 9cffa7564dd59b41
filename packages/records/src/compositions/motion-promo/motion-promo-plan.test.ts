import { expect, test } from 'vitest'
import { readPromoBrief, readTimedScenePlan, timedScenePlanFile, timeScenePlan } from './motion-promo-plan.ts'

const words = Array.from({ length: 12 }, (_, n) => ({ word: `w${n}`, start: n + 0.3, end: n + 0.9 }))

const scene = (kind: string, start_word: number, more = {}) => ({
  kind,
  start_word,
  animation: 'rise',
  headline: ' Less work ',
  detail: 'Get it',
  icon: 'bolt',
  ...more,
})
const hook = scene('hook', 0, { detail: ' ' })
const cta = scene('cta', 9)
const scenes = [hook, scene('feature', 3), scene('stat', 6, { headline: '3 in 4 🙂' }), cta]

const problemsOf = (changed: readonly unknown[]) => {
  const timed = timeScenePlan({ scenes: changed }, words)
  return timed.ok ? [] : timed.problems
}

test('scenes follow each other from the start to a moment after the voice, and can be read again', () => {
  const timed = timeScenePlan({ scenes }, words)
  expect(timed).toMatchObject({
    value: {
      voiceSeconds: 11.9,
      seconds: 13.4,
      scenes: [
        { headline: 'Less work', start: 0, end: 3.3 },
        { detail: 'Get it', icon: 'bolt', start: 3.3, end: 6.3 },
        { start: 6.3, end: 9.3 },
        { start: 9.3, end: 13.4 },
      ],
    },
  })
  if (!timed.ok) return
  expect(timed.value.scenes[0]).not.toHaveProperty('detail')
  expect(timed.value.scenes[2]).not.toHaveProperty('icon')
  expect(readTimedScenePlan(JSON.parse(JSON.stringify(timedScenePlanFile(timed.value))))).toEqual(timed)
})

test.each([
  [[hook, scenes[1], cta], ['The scene plan has 3 scenes, and a promo has 4 to 8.']],
  [
    [scene('constructor', -1), 'hook', ...scenes.slice(2)],
    [
      'Scene 1 has kind "constructor", which is not hook, feature, stat, cta.',
      'Scene 1 has start_word -1, which is not the number of a word, counting from 0.',
      'Scene 2 is not an object.',
    ],
  ],
  [
    [
      hook,
      scene('feature', 3, { headline: '', detail: 7, icon: 'sun' }),
      scene('stat', 6, { headline: '123456789', detail: '' }),
      cta,
    ],
    [
      'Scene 2 has no headline.',
      'Scene 2 has a detail that is not text.',
      'Scene 2 has icon "sun", which is not bolt, shield, heart, star, clock, chart, check, spark.',
      'Scene 3 has a headline of more than 8 characters ("123456789").',
      'Scene 3 has no label, which a stat scene needs.',
    ],
  ],
  [
    [scene('feature', 0), scene('hook', 3), scenes[1], cta],
    [
      'Scene 1 is a feature, but the first scene of a promo is its hook.',
      'Scene 2 is a hook, which only the first scene can be.',
      'Scene 3 starts at word 3, but scene 2 starts at word 3: the scenes must follow the narration in order.',
    ],
  ],
  [
    [scene('hook', 1), scenes[1], scenes[2], scene('cta', 12)],
    [
      'Scene 1 starts at word 1, but the first scene starts at word 0, where the voice starts.',
      'Scene 4 starts at word 12, but the narration has only 12 words (0 to 11).',
    ],
  ],
  [
    [hook, scene('feature', 1), scene('feature', 10), scene('cta', 11)],
    [
      'Scene 1 would be on screen for 1.3 s, less than the 1.5 s it takes to read it.',
      'Scene 2 would be on screen for 9 s, more than 8 s: add a scene.',
      'Scene 3 would be on screen for 1 s, less than the 1.5 s it takes to read it.',
    ],
  ],
])('a plan that cannot be shown is refused with %#', (changed, problems) => {
  expect(problemsOf(changed)).toEqual(problems)
})

test('a timed plan with gaps is refused', () => {
  const timed = scenes.map((each, index) => ({ ...each, start: index * 3 + 0.001, end: index * 3 + 3 }))
  expect(readTimedScenePlan({ scenes: timed, voice_seconds: 10, seconds: 13 })).toEqual({
    ok: false,
    problems: [
      'Scene 1 starts at 0 s, but the promo starts at 0.',
      ...[2, 3, 4].map(
        n =>
          `Scene ${n} starts at ${n * 3 - 3} s, but scene ${n - 1} ends at ${n * 3 - 3} s: the scenes must follow each other with no gap and no overlap.`,
      ),
      'The last scene ends at 12 s, but the promo is 13 s long.',
    ],
  })
})

test('a brief names its product and all that the other steps ask of it', () => {
  const brief = { product: ' Lamp ', mood: 'calm', lane: 'home', palette: 'dusk' }
  expect(readPromoBrief({ ...brief, story: 'x' })).toEqual({ ok: true, value: { ...brief, product: 'Lamp' } })
  expect(readPromoBrief({ ...brief, mood: ' ', lane: 3 })).toEqual({
    ok: false,
    problems: ['The brief has no "mood".', 'The brief has no "lane".'],
  })
})
