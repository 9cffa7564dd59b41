import { spawnSync } from 'node:child_process'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { SMALL_CHATTERBOX } from '../../../testing/stand-ins/addons/small-python.ts'
import { NO_PYTHON } from '../../../testing/system-gaps.ts'
import { writeWhole } from '../../files/write-atomically.ts'
import { CHATTERBOX_VOICE_PY } from './chatterbox-check.ts'
import { checkAnswer, runCheck } from './self-checks.ts'

vi.setConfig({ testTimeout: 60_000 })

const PYTHON = '/usr/bin/python3'
const folder = await mkdtemp(join(tmpdir(), 'chatterbox-'))
afterAll(() => rm(folder, { recursive: true, force: true }))
const files = Object.values(SMALL_CHATTERBOX).flatMap(modules => Object.entries(modules))
for (const [name, text] of [...files, ['voice.py', CHATTERBOX_VOICE_PY], ['ve.pt', '']] as const) {
  await writeWhole(join(folder, name), text)
}

/** Without the system's packages, so that the wrapper has to supply pkg_resources. */
function python(...args: string[]) {
  const { status, stdout, stderr } = spawnSync(PYTHON, ['-S', ...args], { cwd: folder, encoding: 'utf8' })
  const lines = (stdout + stderr).trim().split('\n')
  return { status, lines: lines.map(line => JSON.parse(line)) }
}

const evaluated = (expression: string) =>
  python('-c', `from voice import *; print(json.dumps(${expression}))`).lines[0]

async function speak(script: string, ...args: string[]) {
  await writeFile(join(folder, 'script.txt'), script)
  return python('voice.py', '--weights', '.', '--text-file', 'script.txt', '--out', 'track.wav', ...args)
}

test.skipIf(NO_PYTHON).each([
  [
    'One. Two.\n\n Title\nReally?"\nSo, "no?" he said… Yes,\nend',
    [0.3, 0.5, 0.3, 0.35, 0.5, 0.15, 0.5],
    [4, 4, 5, 8, 18, 4, 3],
  ],
  ['a'.repeat(600), [0.15, 0.15, 0.5], [240, 240, 120]],
  [`${'a'.repeat(200)} ${'b'.repeat(100)}`, [0.15, 0.5], [200, 100]],
])('a script is cut into pieces, each with its breath (%#)', (script, breaths, lengths) => {
  const pieces = evaluated(`[(len(text), breath) for text, breath in pieces_of(${JSON.stringify(script)})]`)
  expect(pieces).toEqual(lengths.map((length, index) => [length, breaths[index]]))
})

test.skipIf(NO_PYTHON).each([
  ['len(tightened([0]*1000 + [1]*100 + [0]*2000 + [1]*100 + [0]*400 + [1]*100 + [0]*900, 1000))', 1210],
  ['len(tightened([0]*3000, 1000))', 3000],
  ['len(capped([1]*9000, "Hi you", 1000))', 940],
  ['len(joined([([0.5]*500, 0.3), ([0.5]*200, 0.5)], 1000, 2))', 1300],
  ['0 in joined([([0.5]*500, 0.3), ([0.5]*200, 0.5)], 1000, 1)', false],
])('%s is %s', (expression, value) => {
  expect(evaluated(expression)).toBe(value)
})

test.skipIf(NO_PYTHON)(
  'chosen pieces lie a second apart on a listening track, from which the voice is joined',
  async () => {
    const { lines } = await speak(
      'Good morning. Not this. Fresh bread today.',
      '--listening',
      '--only',
      '3,1',
      '--pause',
      '0.6',
    )
    const [first, second] = lines
    expect(lines).toMatchObject([
      { line: 1, of: 2, piece: 1, breath: 0.6, from: 0 },
      { piece: 3 },
      { done: true },
    ])
    expect(second.from).toBeCloseTo(first.to + 1)

    const pieces = [first, second].map(piece => ({ ...piece, file: 'track.wav' }))
    await writeFile(join(folder, 'plan.json'), JSON.stringify({ pieces }))
    const [joined] = python('voice.py', '--join', 'plan.json', '--out', 'voice.wav').lines
    expect(joined.seconds).toBeCloseTo(second.to - 1 + 0.6, 1)
  },
)

test.skipIf(NO_PYTHON).each([
  [' \n', [], 'the script has no words in it'],
  ['One.', ['--only', '9'], '--only names no piece of the script'],
])('speaking %j %j fails', async (script, args, words) => {
  expect(await speak(script, ...args)).toEqual({ status: 1, lines: [{ error: `ValueError: ${words}` }] })
})

test.each([
  [0, 'noise\r\n{"ok":true}\r\n', '', undefined],
  [1, '{"ok":true}', '{"error":"old"}\n{"error":"RuntimeError: no mark"}\nbye', 'no mark'],
  [0, '', ` ${'x'.repeat(900)}`, 'x'.repeat(300)],
  [null, '', '', 'it ended with signal SIGKILL'],
])('a check is judged by its code and its last error (%#)', (code, stdout, stderr, cause) => {
  expect(checkAnswer({ code, signal: 'SIGKILL', stdout, stderr })).toEqual({ ok: !cause, cause })
})

test.each([
  [process.execPath, /^it did not answer within/],
  ['/no/python.exe', /^Vellora's Python could not be started/],
])('a check that cannot be carried out with %s says nothing of the Add-on', async (program, cause) => {
  const command = { program, args: ['-e', 'setTimeout(() => {}, 60_000)'], cwd: folder, env: {} }
  const answer = await runCheck(command, new AbortController().signal, 200)
  expect(answer).toEqual({ ok: false, transient: true, cause: expect.stringMatching(cause) })
})
