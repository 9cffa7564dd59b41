import { movePost } from '@vellora/online-service/domain/posts/post-moves.ts'
import { addVersion } from '@vellora/online-service/domain/posts/post-versions.ts'
import { livePipeline, TEST_VERSION } from '@vellora/online-service/fixtures/test-pipelines.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import type { Repair } from '@vellora/records/checks/fixes/repairs.ts'
import { faultKey, faultOf } from '@vellora/records/lessons/fault-key.ts'
import type { LessonDraft } from '@vellora/records/lessons/lesson-drafts.ts'
import { DEFAULT_RULES_LOOK } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import { DEFAULT_TEXT_STYLE } from '@vellora/records/text-style/text-style.ts'
import { expect, test } from 'vitest'
import { signedInAt } from '../session/fixtures/test-service.ts'
import { LessonsFull, onlineLessons } from './lessons-source.ts'
import { onlineRecentFixes } from './recent-fixes-source.ts'
import { onlineRulesLook } from './rules-look-source.ts'
import { onlineTextStyle } from './text-style-source.ts'

const REPAIR: Repair = {
  round: 1,
  finding: { check: 3, problem: 'The caption is 3 s late.' },
  way: 'code',
  action: 'captions',
  step: 'post_checks',
  cost: { free: true },
  outcome: 'fixed',
}

test('Lessons are kept up to their number, and only Vellora’s unchecked ones make room', async () => {
  const { lessons, at } = await teaching()
  const drafts = Array.from({ length: 21 }, (_, place) => fix(`Fault ${place}`))
  expect(await lessons.keep(...at, drafts)).toEqual({ kept: 21 })
  const there = await lessons.read(...at)
  expect([there.length, there[0]?.text]).toEqual([20, 'Fault 1'])
  expect(await lessons.keep(...at, [fix('fault 7!')])).toEqual({ kept: 0 })

  expect(await lessons.add(...at, ' speak \n slowly ')).toMatchObject({ done: true })
  expect(await lessons.add(...at, 'Speak slowly!')).toEqual({ done: false, problem: 'same' })
  expect(await lessons.add(...at, 'Use my own music')).toEqual({ done: false, problem: 'chart' })
  await expect(lessons.add(...at, ' \n ')).rejects.toThrow(/nothing written/)
  expect(await lessons.add(...at, 'Fault 9')).toMatchObject({ done: true })
  const theirs = (await lessons.read(...at)).filter(({ whose }) => whose === 'member')
  expect(theirs.map(({ text }) => text).toSorted()).toEqual(['Fault 9', 'Speak slowly'])

  for (const letter of 'abcdefghijklmnopqr') await lessons.add(...at, `Never say ${letter}${letter}`)
  expect(await lessons.add(...at, 'One more')).toEqual({ done: false, problem: 'full' })
  await expect(lessons.keep(...at, [fix('Late')])).rejects.toBeInstanceOf(LessonsFull)
})

test('a Lesson that made room can be put back, and be learned again', async () => {
  const { lessons, at } = await teaching()
  await lessons.keep(
    ...at,
    Array.from({ length: 20 }, (_, place) => fix(`Fault ${place}`)),
  )
  const [first = neverThere(), second = neverThere()] = await lessons.read(...at)
  await lessons.add(...at, 'Smile')
  await lessons.remove(...at, second.id)
  expect(await lessons.restore(...at, first.id)).toMatchObject({ done: true })
  expect((await lessons.read(...at))[0]).toEqual(first)

  await lessons.add(...at, 'Sing')
  expect(await lessons.keep(...at, [fix('Fault 0')])).toEqual({ kept: 1 })
})

test('a Lesson is reworded, removed and put back where it stood', async () => {
  const { lessons, at } = await teaching()
  await lessons.keep(...at, ['One', 'Two', 'Three'].map(fix))
  const [, two = neverThere()] = await lessons.read(...at)
  expect(await lessons.reword(...at, two.id, 'three.', 'Two')).toEqual({ done: false, problem: 'same' })
  expect(await lessons.reword(...at, two.id, 'Second', 'Two')).toMatchObject({
    lessons: [{}, { text: 'Second', whose: 'member' }, {}],
  })
  expect(await lessons.reword(...at, two.id, 'Mine', 'Two')).toEqual({ done: false, problem: 'changed' })
  expect(await lessons.remove(...at, two.id)).toMatchObject({ lessons: [{ text: 'One' }, { text: 'Three' }] })
  expect(await lessons.remove(...at, two.id)).toEqual({ done: false, problem: 'gone' })
  expect(await lessons.restore(...at, two.id)).toMatchObject({ lessons: [{}, { id: two.id }, {}] })
})

test('a Lesson that a Member says in their own words has none of Vellora’s left', async () => {
  const { lessons, at } = await teaching()
  await lessons.keep(...at, [{ ...fix('Speak slowly'), he: 'לדבר לאט' }])
  expect(await lessons.add(...at, 'speak SLOWLY')).toMatchObject({ done: true })
  const [merged = neverThere()] = await lessons.read(...at)
  expect([merged.whose, merged.he]).toEqual(['member', undefined])
})

test('what a Redo asks for again comes last, once for each Redo', async () => {
  const { lessons, at } = await teaching()
  const ask = (redo: number, text: string) =>
    lessons.keep(...at, [{ key: `asked redo ${redo}`, text, origin: 'asked' }])
  await ask(1, 'Keep the line short.')
  await ask(2, 'Make the line long.')
  const inOrder = async () => (await lessons.read(...at)).map(({ key, text }) => [key, text])
  const [, long] = await inOrder()
  await ask(3, 'keep the line short')
  const after = await inOrder()
  expect(after).toEqual([long, ['asked redo 3', 'keep the line short']])
  await ask(2, 'Make the line long.')
  expect(await inOrder()).toEqual(after)
})

test('what a Member removed is not learned again from the same fault', async () => {
  const { lessons, at } = await teaching()
  const fault = faultKey(faultOf(REPAIR))
  const learned: LessonDraft = { key: fault, text: 'Captions come on time', origin: 'live_fix', fault }
  await lessons.keep(...at, [learned])
  const [{ id } = neverThere()] = await lessons.read(...at)
  await lessons.remove(...at, id)
  expect(await lessons.keep(...at, [learned])).toEqual({ kept: 0 })
  expect(await lessons.add(...at, learned.text)).toMatchObject({ done: true })
})

test('a fault that comes back has its Lesson checked, and the look takes three Lessons', async () => {
  const { online, posts, lessons, at, fixes } = await teaching()
  const fault = faultKey(faultOf(REPAIR))
  await lessons.keep(...at, [{ ...fix('Captions come on time'), fault }, ...['A', 'B', 'C', 'D'].map(fix)])
  expect(await lessons.cameBack(...at)).toEqual([])
  const [first = neverThere(), second = neverThere()] = posts
  const making = movePost(online.service, first, 'creating')
  addVersion(online.service, making, { ...TEST_VERSION, repairs: [REPAIR] }, { cover: null, reel: null })
  expect(await fixes.read(...at)).toEqual([{ postId: first.id, faults: [fault] }])
  expect(await fixes.read(...at, first.id)).toEqual([])
  await expect(fixes.read('p', '../l', second.id)).rejects.toThrow(/has an id/)

  const [known = neverThere(), ...others] = await lessons.read(...at)
  expect(await lessons.cameBack(...at)).toEqual([{ id: known.id, by: 'code' }])
  expect(await lessons.check(...at, known.id, false)).toMatchObject({ ok: true })
  expect(await lessons.cameBack(...at)).toEqual([])
  const switched = []
  for (const { id } of others) switched.push((await lessons.check(...at, id, true)).ok)
  expect(switched).toEqual([true, true, true, false])
})

test('rules, look and text style are saved as they are read', async () => {
  const { at, looks, styles } = await teaching()
  const [pageId, pipelineId] = at
  expect(await looks.read(...at)).toEqual({ pageId, pipelineId, ...DEFAULT_RULES_LOOK })
  const rules = { ...DEFAULT_RULES_LOOK.rules, themes: ['Rye', 'Oats'] }
  expect(await looks.save(...at, { ...DEFAULT_RULES_LOOK, rules })).toMatchObject({ rules })
  const tooLong = { ...rules, themeRest: 99 }
  await expect(looks.save(...at, { ...DEFAULT_RULES_LOOK, rules: tooLong })).rejects.toThrow(
    'The online service would not take the rules and look: The Posts a theme rests must be a whole number from 0 to 30.',
  )
  expect(await looks.read(...at)).toMatchObject({ rules })

  const style = { ...DEFAULT_TEXT_STYLE, animations: ['rise'], colour: '#ffc83d' }
  expect(await styles.save(...at, style)).toEqual({ pageId, pipelineId, ...style })
  await expect(styles.save(...at, { ...style, font: 'Comic' })).rejects.toThrow(
    /^The online service would not take the fonts and animations: The font "Comic"/,
  )
  expect(await styles.read(...at)).toMatchObject(style)
})

function fix(text: string): LessonDraft {
  return { key: `fix ${text}`, text, origin: 'build_fix' }
}

async function teaching() {
  const online = await testService()
  const noa = online.join('noa')
  const pageId = await online.makePage(noa, 'Hollow Bakery')
  const { pipeline, posts } = livePipeline(online.service, pageId)
  const dependencies = signedInAt(online.address, noa.token)
  return {
    online,
    posts,
    at: [pageId, pipeline.id] as const,
    lessons: onlineLessons(dependencies),
    fixes: onlineRecentFixes(dependencies),
    looks: onlineRulesLook(dependencies),
    styles: onlineTextStyle(dependencies),
  }
}

function neverThere(): never {
  throw new Error('The list is empty.')
}

test('two who save rules at the same moment keep both changes, and none replaces the other unseen', async () => {
  const { at, looks, styles } = await teaching()
  const before = DEFAULT_RULES_LOOK
  const change = (rules: Partial<typeof before.rules>) => ({
    ...before,
    rules: { ...before.rules, ...rules },
  })
  await looks.save(...at, change({ themes: ['Rye'] }), before)
  const both = { themes: ['Rye', 'Oats'], themeRest: 3 }
  expect(await looks.save(...at, change({ themes: ['Oats'], themeRest: 3 }), before)).toMatchObject({
    rules: both,
  })
  await expect(looks.save(...at, change({ themeRest: 5 }), before)).rejects.toThrow(
    /^Someone has just changed/,
  )
  expect(await looks.read(...at)).toMatchObject({ rules: both })

  const style = { ...DEFAULT_TEXT_STYLE, size: 'big' } as const
  expect(await styles.save(...at, style, DEFAULT_TEXT_STYLE)).toMatchObject({ size: 'big' })
})
