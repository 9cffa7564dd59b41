/*
 * Runs the free checks against real folders, at the gate of a chosen step. Most cases build a Post
 * from an example Recipe, write the files that earlier steps would have made, and compare the
 * report before and after. The last case needs a working ffmpeg, as it makes and measures a real
 * sound.
 */
import { execFileSync } from 'node:child_process'
import { join } from 'node:path'
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { soundMadeBy } from '@vellora/records/builds/free-steps.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { DEFAULT_TEXT_STYLE } from '@vellora/records/text-style/text-style.ts'
import { expect, test } from 'vitest'
import { findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { testPost, testStep } from '../../runner/fixtures/test-recipe.ts'
import { type FreeStepsDeps, freeStepsFor } from './free-steps.ts'

const ABOUT = { name: 'Bakery', goal: 'Bread.' }
const PROMO = bundledExampleRecipes('motion_promo', ABOUT).steps
const LYRIC = bundledExampleRecipes('lyric_motion', ABOUT).steps
/**
 * The render step gets a caption style on top of its own settings; the other steps stay as they
 * are.
 */
const STORYBOOK = bundledExampleRecipes('storybook', ABOUT).steps.map(step =>
  step.id === 'render' ? { ...step, settings: { ...step.settings, captionStyle: 'sky' } } : step,
)
/**
 * Five times 21 letters make one word of 105 letters without a space, so no line break can make it
 * fit.
 */
const TOO_WIDE = `Taste our ${'Donaudampfschifffahrt'.repeat(5)} today.`

const isVoice = (step: Step) => soundMadeBy(step) === 'voice'
const isChecks = ({ kind }: Step) => kind === 'check'

/**
 * Sets up one Post folder and returns `lookBefore`, which checks the Post as it stands at the
 * first step that matches. The files may change between two looks, as each look makes its own
 * check.
 */
async function postOf(steps: readonly Step[], deps: Partial<FreeStepsDeps> = {}) {
  const { folder, write } = await testPost(steps)
  function lookBefore(isGate: (step: Step) => boolean) {
    // No match gives -1, and `steps[-1]` is undefined, so the test fails here with a clear
    // message.
    const position = steps.findIndex(isGate)
    const step = steps[position] ?? expect.fail('The Recipe has no such step.')
    // `deps` comes last, so a test can replace these defaults. Without `ffmpeg` in it, no sound is
    // measured.
    const look = freeStepsFor({ recipe: { steps }, textStyle: DEFAULT_TEXT_STYLE, ...deps })
    return look({ step, position, paid: true, folder, signal: new AbortController().signal })
  }
  return { folder, write, lookBefore }
}

test.each([
  ['promo', PROMO],
  ['Raradevir', STORYBOOK],
])(
  "a %s's narration that will not fit as captions is sent back before the voice is paid for",
  async (_, steps) => {
    // The three looks share one folder, so their order counts: no script, then one that fits, then
    // one that replaces it and does not.
    const { write, lookBefore } = await postOf(steps)
    expect((await lookBefore(isVoice)).skipped[0]).toContain('has no narration to read yet')
    await write('script/script.json', JSON.stringify({ narration: 'Good bread takes a night.' }))
    expect(await lookBefore(isVoice)).toMatchObject({ passed: true, ran: { freeChecks: true } })
    await write('script/script.json', JSON.stringify({ narration: TOO_WIDE }))
    expect(await lookBefore(isVoice)).toMatchObject({
      passed: false,
      findings: [{ rule: 'fit', step: 'script' }],
    })
  },
)

test('a word that was only heard too long stops nothing when the written narration fits', async () => {
  const { write, lookBefore } = await postOf(STORYBOOK)
  // The path is taken from the Recipe's transcribing step, so the test holds no file name of its
  // own for the timings.
  const timings = STORYBOOK.find(({ settings }) => settings.action === 'transcribe_words')?.writes ?? ''
  await write('script/script.json', JSON.stringify({ narration: 'Taste our bread today.' }))
  // Each of the four words gets one second by its index: the long one, at index 2, runs from 2 to
  // 3.
  await write(
    timings,
    JSON.stringify(TOO_WIDE.split(' ').map((word, start) => ({ word, start, end: start + 1 }))),
  )
  // The finding is still reported, but its kind leaves `passed` true.
  expect(await lookBefore(isChecks)).toMatchObject({
    passed: true,
    findings: [{ rule: 'fit', kind: 'worth-knowing' }],
  })
})

test('a promo is looked at once its inputs are made, and one that cannot be drawn is stopped', async () => {
  const { write, lookBefore } = await postOf(PROMO)
  expect((await lookBefore(isChecks)).skipped[0]).toContain('are not all made yet')
  // Empty objects make the JSON inputs exist without anything to draw, which moves the report from
  // skipped to `cannot_draw`.
  for (const { writes } of PROMO) if (writes.endsWith('.json')) await write(writes, '{}')
  expect(await lookBefore(isChecks)).toMatchObject({ passed: false, findings: [{ rule: 'cannot_draw' }] })
})

test('a lyric video keeps its free checks when its page cannot be opened', async () => {
  // Paths that don't exist make the opening fail, so the test needs no bundled code or browser.
  const { write, lookBefore } = await postOf(LYRIC, {
    lyricDrawing: { bundle: '/no/bundle', browser: '/no/browser' },
  })
  expect((await lookBefore(isChecks)).skipped[0]).toContain('has not drawn the Post yet')
  const words = [{ text: 'Flour', at: 0, emphasis: false }]
  const line = {
    n: 1,
    motion: 'rise',
    dir: 'ltr',
    from: 0,
    to: 90,
    y: 960,
    width: 800,
    size: 90,
    lineHeight: 1.1,
    words,
  }
  // 450 frames at 30 a second make a video of 15 seconds, the length its sounds are measured with.
  const props = {
    width: 1080,
    height: 1920,
    fps: 30,
    frames: 450,
    footage: 'footage.mp4',
    accent: '#ffffff',
    lines: [line],
  }
  await write('render/props.json', JSON.stringify(props))
  expect(await lookBefore(isChecks)).toMatchObject({
    ran: { freeChecks: true, selfCheck: false },
    skipped: [expect.stringMatching(/^The Self-check could not run: /)],
  })
})

test('a silent voice is found before the next paid step, whatever the Drawing', async () => {
  const ffmpeg = findFfmpeg()
  const voice = testStep('voice', 'built_in', {
    settings: { action: 'kokoro_voice' },
    writes: 'voice/voice.wav',
  })
  // Neither step is a render with a known action, so the findings can come from the sounds alone.
  // The voice must stand before `plates`, as the gate's own step is not measured.
  const { folder, write, lookBefore } = await postOf([voice, testStep('plates', 'tool')], { ffmpeg })
  // ffmpeg makes no folders, so the file is first written empty; `-y` then lets ffmpeg overwrite
  // it.
  await write(voice.writes, '')
  // `anullsrc` is a source of pure silence, cut here to 2 seconds.
  execFileSync(ffmpeg.ffmpeg, [
    '-v',
    'error',
    '-y',
    '-f',
    'lavfi',
    '-i',
    'anullsrc',
    '-t',
    '2',
    join(folder, voice.writes),
  ])
  expect(await lookBefore(({ id }) => id === 'plates')).toMatchObject({
    passed: false,
    findings: [{ from: 'measures', sentence: expect.stringMatching(/^Step "voice": /) }],
  })
})
