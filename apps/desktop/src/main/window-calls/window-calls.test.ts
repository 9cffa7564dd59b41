import { addWords } from '@vellora/records/core/words.ts'
import { afterEach, expect, test } from 'vitest'
import { LibraryCacheError } from '../../session/library-cache-error.ts'
import { runtimeRecord } from '../fixtures/runtime-record.ts'
import { answeringOnlyTo } from './app-page.ts'
import { reading } from './reading.ts'
import { linkWindows } from './window-calls.ts'
import { windowSpeaks } from './window-words.ts'

const PAGE = 'https://app.vellora.localhost/'
const REFUSAL = 'That is not a Page of these tests.'
addWords('he', { [REFUSAL]: 'זה לא עמוד.' })
afterEach(() => windowSpeaks('en'))

function linked(work: () => unknown) {
  const record = runtimeRecord()
  const link = linkWindows(record.runtime, PAGE)
  link.handleWindowCalls({ 'tests:ask': answeringOnlyTo(PAGE)(work) })
  return { ...record, link }
}

test.each([[undefined], ['https://elsewhere.example/'], [`${PAGE}?more`], [`${PAGE}#more`]])(
  'a request from %s is refused before anything runs',
  async frameAddress => {
    let ran = false
    const { answers } = linked(() => {
      ran = true
    })
    await expect(answers.get('tests:ask')?.({ frameAddress })).rejects.toThrow(
      "Only Vellora's own window may ask this.",
    )
    expect(ran).toBe(false)
  },
)

test('a refusal reaches a Hebrew window in Hebrew, and the main process in English', async () => {
  windowSpeaks('he')
  const { link, ask } = linked(() =>
    reading('read the Page', () => {
      throw new LibraryCacheError(REFUSAL, true, { tryAgainHelps: false })
    }),
  )
  const refusal = { ok: false, retryable: false }
  expect(await ask('tests:ask')).toEqual({ ...refusal, message: 'זה לא עמוד.' })
  expect(await link.callAsWindow('tests:ask')).toEqual({ ...refusal, message: REFUSAL })
  await expect(link.callAsWindow('tests:other')).rejects.toThrow(
    'Nothing answers tests:other in this build of Vellora.',
  )
})

test('a sentence without a translation stays as it is', async () => {
  windowSpeaks('he')
  const { ask } = linked(() => reading('fly', () => Promise.reject(new Error('No wings.'))))
  expect(await ask('tests:ask')).toEqual({
    ok: false,
    message: 'Vellora could not fly: Error: No wings.',
    retryable: true,
  })
})
