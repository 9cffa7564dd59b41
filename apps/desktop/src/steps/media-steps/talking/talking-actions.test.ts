import { readFile, stat, truncate } from 'node:fs/promises'
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { englishText } from '@vellora/records/core/sentence.ts'
import { TALKING_FILES } from '@vellora/records/footage/talking/talking.ts'
import { expect, test } from 'vitest'
import { drawnFace } from '../../../../testing/stand-ins/engines/engine-stand-ins.ts'
import { speak } from '../../../../testing/stand-ins/engines/speaking.ts'
import { possibleName } from '../../../../testing/system-gaps.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { argv } from '../../../programs/argv.ts'
import { runToEnd } from '../../../programs/run-to-end.ts'
import { useEngineStandIns } from '../../../runner/fixtures/test-engines.ts'
import { ffmpeg, mediaFolder, RUN, SHIPPED_FONTS, tone } from '../../../runner/fixtures/test-media.ts'
import { turnFilm } from '../../../runner/fixtures/turn-film.ts'
import type { StepExecutor } from '../../../runner/run-types.ts'
import { uploadedChecksStep } from '../../checks/post-kind-checks-steps.ts'
import { talkingActions } from './talking-actions.ts'
import { talkingWordsStep } from './talking-words-step.ts'

const { steps } = bundledExampleRecipes('talking', { name: 'Ask the baker', goal: '' })
const NAME = possibleName(`Noa's "take": 2 לחם.mov`)

const convert = (args: readonly string[]) =>
  runToEnd('Making a clip', ffmpeg.ffmpeg, argv`-y -v error ${args}`, RUN)

async function talkingPost(names: readonly string[] = [NAME]) {
  useEngineStandIns()
  const post = await mediaFolder()
  const actions = talkingActions({
    ffmpeg,
    shippedFonts: SHIPPED_FONTS,
    clips: async (_, passedOver) => {
      const name = names.find(each => !passedOver.includes(each))
      if (name === undefined) throw new PermanentStepFailure('No other clip.')
      return { clipId: name, name, file: post.path(name) }
    },
  })
  async function step(id: string, execute: StepExecutor, settings = {}, without?: string) {
    const own = steps.find(each => each.id === id)
    if (!own) throw new Error(`The Recipe has no step ${id}.`)
    const reads = own.reads.filter(path => path !== without)
    return post.run(execute, { ...own, reads, settings: { ...own.settings, ...settings } })
  }
  return { ...post, ...actions, step }
}

test('a small clip that is turned by its metadata gets its captions above the face', async () => {
  const post = await talkingPost()
  const face = await post.make(
    'face.mp4',
    `${drawnFace('180x320', 1.5, { x: 60, y: 170, w: 60, h: 80 })},transpose=2`,
  )
  await speak('warm bread', post.path('voice.wav'))
  await convert(argv`-i ${face} -i ${post.path('voice.wav')} -c:v copy ${post.path(NAME)}`)
  await turnFilm(post.path(NAME))

  expect((await post.step('tk_clip', post.talking_clip)).assets).toEqual([{ id: NAME, name: NAME }])
  await post.step('tk_words', post.talking_words)
  const to = (await post.json(TALKING_FILES.words)).length - 1
  await post.write(TALKING_FILES.plan, { keep: { from: 0, to }, cut: [], key: [], hook: 'Listen' })
  await post.step('tk_cut', post.talking_cut)
  await post.step('tk_icons', post.talking_icons)
  await post.step('tk_render', post.talking_render, { style: { font: 'archivo' } })

  expect((await post.probe(TALKING_FILES.video)).video).toMatchObject({ width: 1080, height: 1920 })
  const whiteIn = async (from: number, height: number, file: string = TALKING_FILES.video, at = 0.45) =>
    (await post.grey(file, `crop=1080:${height}:0:${from}`, at)).some(level => level > 235)
  expect([await whiteIn(700, 290), await whiteIn(1020, 900)]).toEqual([true, false])
  expect(await whiteIn(700, 290, TALKING_FILES.cover, 0)).toBe(true)
})

test('a wide clip without sound is cropped around its speaker, and has a face but no words', async () => {
  const post = await talkingPost()
  await post.make(NAME, drawnFace('320x180', 0.7, { x: 50, y: 40, w: 40, h: 50 }))
  await post.step('tk_clip', post.talking_clip)
  await post.step('tk_words', post.talking_words)
  const { face } = await post.json(TALKING_FILES.faces)
  expect(Math.abs(face.x + face.width / 2 - 540)).toBeLessThan(30)
  expect(await post.json(TALKING_FILES.words)).toEqual([])
})

test('a clip that was cut off is passed over and named, and the next one may be what a browser records, without a length', async () => {
  const post = await talkingPost([NAME, 'browser.webm'])
  const file = await post.make(NAME, 'testsrc2=size=90x160:duration=1', tone(1))
  await truncate(file, Math.floor((await stat(file)).size / 2))
  await post.make('whole.mkv', 'testsrc2=size=90x160:duration=1', tone(1))
  await convert(argv`-i ${post.path('whole.mkv')} -c copy -f matroska -live 1 ${post.path('browser.webm')}`)
  const why = `The clip ${NAME} could not be used. Vellora could not take ${NAME} in as a video`
  expect(await post.step('tk_clip', post.talking_clip)).toMatchObject({
    assets: [{ id: 'browser.webm' }],
    note: expect.stringContaining(why),
  })
  expect((await post.json(TALKING_FILES.info)).seconds).toBeCloseTo(1, 1)

  await post.write(TALKING_FILES.words, [{ n: 0, word: 'hello', start: 0, end: 0.5 }])
  await post.write(TALKING_FILES.plan, { keep: { from: 0, to: 0 }, cut: [], key: [], hook: 'Listen' })
  await post.step('tk_cut', post.talking_cut)
  expect(englishText((await post.json(TALKING_FILES.kept)).passedOver)).toContain(why)

  await truncate(post.path('browser.webm'), 100)
  await expect(post.step('tk_clip', post.talking_clip)).rejects.toThrow(
    /The clip .* could not be used.* The clip browser.webm could not be used.* No other clip\.$/,
  )
})

test.each([
  ['nothing heard is heard again in Hebrew', undefined, 4, 'he', 4],
  ['three words of a second hearing are noise', undefined, 3, 'he', 0],
  ['a language that the transcriber lacks goes to the other hearing', 'ja', 3, 'ja', 3],
])('%s', async (_, language, count, askedIn, kept) => {
  const post = await talkingPost()
  await post.make(TALKING_FILES.source, 'color=size=90x160:duration=1', 'anullsrc=duration=1')
  const asked: unknown[] = []
  const hearing = talkingWordsStep(ffmpeg, async job => {
    asked.push(job.language)
    return Array.from({ length: count }, (_, n) => ({ word: 'לחם', start: n / 5, end: n / 5 + 0.1 }))
  })
  await post.step('tk_words', hearing, { language })
  expect([asked, (await post.json(TALKING_FILES.words)).length]).toEqual([[askedIn], kept])
  expect((await readFile(post.path(TALKING_FILES.transcript), 'utf8')).includes('לחם')).toBe(kept > 0)
})

test('a cut is drawn without 3D pictures, and fails the Check of the finished video when its voice is silent', async () => {
  const post = await talkingPost()
  const words = [{ n: 0, word: 'hello', start: 0, end: 0.5 }]
  await post.make(TALKING_FILES.cut, 'color=gray:size=90x160:rate=24:duration=0.5', 'anullsrc=duration=0.5')
  await post.write(TALKING_FILES.timeline, { words, seconds: 0.5 })
  await post.write(TALKING_FILES.words, words)
  await post.write(TALKING_FILES.plan, { keep: { from: 0, to: 0 }, cut: [], key: [], hook: 'Listen' })
  await post.write(TALKING_FILES.faces, { face: null })
  await post.step('tk_render', post.talking_render, {}, TALKING_FILES.icons)
  await post.step('tk_checks', uploadedChecksStep({ ffmpeg }))
  expect(JSON.stringify(await post.json(TALKING_FILES.report))).toContain("The video's sound is silent.")
})
