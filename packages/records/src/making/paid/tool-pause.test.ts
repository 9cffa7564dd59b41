import { expect, test } from 'vitest'
import {
  parseToolPauseReport,
  pauseRefusalText,
  readResumedMaking,
  readSheetPause,
  reportedStep,
  type ToolPause,
  toolPauseSignInLabel,
  toolPauseSignInNote,
} from './tool-pause.ts'

const PAUSE: ToolPause = { kind: 'sign_in', tool: 'heygen', step: { id: 'video', name: 'Video' } }

test.each([
  [{ notConnected: false }, "The pause's notConnected must be true, or left out."],
  [
    { kind: 'credits', notConnected: true },
    'A pause for credits cannot be for a tool that is not connected.',
  ],
  [{ kind: undefined }, "The pause's kind is undefined; it must be credits or sign_in."],
  [{ tool: 'fal' }, `The pause's tool is "fal"; it must be higgsfield or elevenlabs or heygen.`],
  [
    { step: { id: 'a', name: 'a'.repeat(101) } },
    'The pause needs the step it stopped at, with an id and a name of at most 100 characters.',
  ],
])('the report of a pause with %j is refused', (changes, problem) => {
  expect(parseToolPauseReport({ ...PAUSE, ...changes })).toEqual({ ok: false, problems: [problem] })
})

test('a step of any length is reported so that its reader takes it', () => {
  const pause = { ...PAUSE, step: reportedStep({ id: 'a'.repeat(300), name: `a${'🎬'.repeat(99)}` }) }
  expect(parseToolPauseReport(pause)).toEqual({ ok: true, value: pause })
})

test('the Post sheet shows a pause whose step it cannot name', () => {
  const pause = { ...PAUSE, kind: 'credits', step: 'a'.repeat(101), maker: 'you', notConnected: true }
  expect(readSheetPause(pause)).toStrictEqual({ kind: 'credits', tool: 'heygen', step: null, maker: 'you' })
  expect(readSheetPause({ ...pause, maker: 'me' })).toBeUndefined()
})

test('only the Post that was asked for is being made again', () => {
  const value = { id: 'p1', state: 'creating' }
  expect(readResumedMaking(value, 'p1')).toEqual({ ok: true, value })
  expect(readResumedMaking({ ...value, state: 'failed' }, 'p2')).toMatchObject({ problems: { length: 2 } })
})

test('a tool that was never connected is connected, another is signed in to again', () => {
  const words = [
    { tool: 'heygen' },
    { tool: 'higgsfield' },
    { tool: 'higgsfield', notConnected: true },
  ] as const
  expect(words.map(toolPauseSignInLabel)).toEqual([
    'Add a new HeyGen key',
    'Sign in to Higgsfield',
    'Connect Higgsfield',
  ])
  expect(words.map(toolPauseSignInNote)).toEqual([
    'The Post carries on by itself after you add the key.',
    'The Post carries on by itself after you sign in.',
    'The Post carries on by itself after you connect it.',
  ])
})

test('a refused Retry says where the Post stands', () => {
  expect(pauseRefusalText('not_waiting', 'creating')).toBe('This Post is already being made again.')
  expect(pauseRefusalText('not_maker', 'creating')).toMatch(/^Only this Post's Maker/)
})
