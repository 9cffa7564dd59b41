import { mkdir, readFile } from 'node:fs/promises'
import { START_FROM_SCRATCH_NOTE } from '@vellora/records/making/redo/redo-note.ts'
import { expect, test } from 'vitest'
import { remove } from '../../files/move-and-remove.ts'
import { testPost, testStep } from '../fixtures/test-recipe.ts'
import { JOURNAL_FILE } from '../journal-file.ts'
import type { StartRedo } from '../run-types.ts'
import { takeBought } from './bought-before.ts'

const SCRIPT = 'script/out.txt'
const STEPS = [testStep('script', 'ai'), testStep('voice', 'tool', { tool: 'elevenlabs', reads: [SCRIPT] })]

test.each<[string, Omit<StartRedo, 'id'>, { readonly says?: string; readonly anew?: string[] }, number]>([
  ['changes nothing that it says', { note: 'Another title' }, {}, 1],
  ['changes what it says', { note: 'Another line' }, { says: 'Rye.' }, 2],
  ['wants another take besides', { note: 'Another title, and a calmer voice' }, { anew: ['voice'] }, 2],
  ['is about the voice', { note: 'Calmer', from: 'voice' }, {}, 2],
  ['wants all new', { note: START_FROM_SCRATCH_NOTE }, {}, 2],
])('a voice after a Redo that %s', async (_, redo, { says = 'Bread.', anew }, bought) => {
  const post = await testPost(STEPS)
  let takes = 0
  let line = 'Bread.'
  post.when('script', () => post.write(SCRIPT, line))
  post.when('redo', ({ output }) =>
    post.write(output.slice(post.folder.length), JSON.stringify({ step: 'script', why: '', anew })),
  )
  post.when('voice', async context => {
    if (await takeBought(context, async ([script = '']) => (await readFile(script, 'utf8')) === line)) return
    takes += 1
    await post.write('voice/out.txt', `Take ${takes}`)
  })
  await post.run()
  line = says
  await post.run({ startRedo: { id: 'r', ...redo } })
  expect(takes).toBe(1)
  expect((await post.run({ startRedo: { id: 'r', approved: true, ...redo } })).ok).toBe(true)
  expect([takes, await readFile(`${post.folder}/voice/out.txt`, 'utf8')]).toEqual([bought, `Take ${bought}`])
})

test('a making that is cut off just before a step is noted as done pays for its voice no second time', async () => {
  const post = await testPost(STEPS)
  const inTheWay = `${post.folder}/${JOURNAL_FILE}.tmp`
  let takes = 0
  let isCutOff = false
  post.when('voice', async context => {
    if (!(await takeBought(context, async () => true))) takes += 1
    if (isCutOff) await mkdir(inTheWay, { recursive: true })
  })
  await post.run()
  isCutOff = true
  const startRedo = { id: 'r', note: 'Another title', from: 'script', approved: true }
  await expect(post.run({ startRedo })).rejects.toThrow()
  isCutOff = false
  await remove(inTheWay)
  expect([(await post.run({ startRedo })).ok, takes]).toEqual([true, 1])
})
