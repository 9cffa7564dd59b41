import { expect, test } from 'vitest'
import { cpuMsOf } from '../fixtures/cpu-time.ts'
import { parseRecipe } from './parse-recipe.ts'

const copy = (id: string, more: object = {}) => ({
  id,
  name: 'Copy',
  kind: 'built_in',
  settings: { action: 'copy' },
  writes: `${id}/a.txt`,
  ...more,
})

function problemsOf(value: unknown, refuseUnknownStepTypes = false): readonly string[] {
  const read = parseRecipe(value, { refuseUnknownStepTypes })
  return read.ok ? [] : read.problems
}

test('a Recipe is read with what its steps leave out', () => {
  const step = { id: 'voice', name: 'Voice', kind: 'built_in', writes: 'voice' }
  expect(parseRecipe({ steps: [step], blueprint: null, note: 1 })).toEqual({
    ok: true,
    value: { steps: [{ ...step, settings: {}, reads: [] }] },
  })
})

test('a step reads only from earlier steps and writes only in its own folder', () => {
  const steps = [
    copy('one', { reads: ['one/a.txt'] }),
    copy('two', { reads: ['one/a.txt', 'one/../two'], writes: 'twos/a.txt' }),
    7,
    copy('one', { writes: 'one//a.txt' }),
    copy('nul'),
  ]
  expect(problemsOf({ steps })).toEqual([
    'Step "one": reads "one/a.txt", which is not in the folder of an earlier step.',
    'Step "two": writes "twos/a.txt", which is outside its own folder "two".',
    'Step "two": reads "one/../two", which is not in the folder of an earlier step.',
    'Step 3 is not an object.',
    'Step "one": id is used by more than one step, so the steps would share a folder.',
    'Step "one": writes "one//a.txt" is not a path in the Post folder.',
    'Step "nul": id "nul" is not a plain folder name (lower case letters, digits, - and _, and not a name a computer keeps for a device).',
    'Step "nul": writes "nul/a.txt" is not a path in the Post folder.',
  ])
})

test('a step is held to the settings of its type', () => {
  const prompt = { id: 'words', name: 'Words', kind: 'ai', prompt: 'Write.', writes: 'words/a.json' }
  const voice = copy('voice', { settings: { action: 'kokoro_voice', voice: 'af_heart' }, reads: [] })
  expect(problemsOf({ steps: [prompt, voice] })).toEqual([
    'Step "words": needs the schema of its answer, in its settings as schema.',
    'Step "voice": reads exactly one file, the script with the narration, and it reads 0.',
    'Step "voice": writes "voice/a.txt", but the Kokoro voice is a WAV file, so the file it writes must end in .wav.',
  ])
})

test('an unknown action passes unless it is to be refused; an unknown tool never does', () => {
  const later = { steps: [copy('one', { settings: { action: 'later' } })] }
  expect(problemsOf(later)).toEqual([])
  expect(problemsOf(later, true)).toHaveLength(1)
  expect(problemsOf({ steps: [copy('one', { kind: 'tool', tool: 'fal' })] })).toHaveLength(1)
})

test("a film's page comes from the AI or the Self-check, never from a text of the Recipe", () => {
  const schema = { type: 'object', properties: {} }
  const ai = {
    id: 'ai',
    name: 'Build',
    kind: 'ai',
    prompt: 'Build.',
    settings: { schema },
    writes: 'ai/a.txt',
  }
  const text = copy('text', { settings: { action: 'write_text', text: '{}' } })
  const drawn = (id: string, action: string, from: string) => {
    const page = `${from}/a.txt`
    const video = { width: 1920, height: 1080, fps: 30 }
    return copy(id, {
      settings: { action, inputs: { page, screens: page, plan: page }, video },
      reads: [page],
    })
  }
  const check = (from: string) => drawn('check', 'launch_film_self_check', from)
  const film = (from: string) => drawn('film', 'launch_film_render', from)
  const problem = (id: string) =>
    `Step "${id}": takes its page from step "text", and only an AI step or the Self-check gives one.`
  expect(problemsOf({ steps: [ai, film('ai')] })).toEqual([])
  expect(problemsOf({ steps: [ai, check('ai'), film('check')] })).toEqual([])
  expect(problemsOf({ steps: [text, check('text'), film('text')] })).toEqual(['check', 'film'].map(problem))
})

test('a Blueprint takes files only from steps that there are', () => {
  const music = { id: 'music', kind: 'sound', role: 'music', from: { step: 'music' } }
  const blueprint = { blueprint: 1, size: [1080, 1920], fps: 30, length: 10, parts: [music] }
  expect(problemsOf({ steps: [copy('music')], blueprint })).toEqual([])
  expect(problemsOf({ steps: [copy('song')], blueprint })).toEqual([
    'Part "music": from names step "music", which is not a step of the Recipe.',
  ])
})

test('a long Recipe is read at once', () => {
  const steps = Array.from({ length: 40_000 }, (_, place) => copy(`s${place}`))
  expect(cpuMsOf(() => expect(problemsOf({ steps })).toEqual([]))).toBeLessThan(5000)
})
