import { expect, test } from 'vitest'
import { lookFindingKind } from '../must-fix.ts'
import { paintersByShot, repaintRefusal, repaintVerdict, shotsNamedIn } from './plate-repaint.ts'

test.each([
  [{ area: 'voice', point: 'broken' }, { kind: 'worth-knowing' }],
  [
    { minor: true, point: 'broken' },
    { kind: 'must-fix', point: 'broken' },
  ],
  [{ minor: true }, { kind: 'worth-knowing' }],
  [{}, { kind: 'must-fix' }],
  [{ point: 'none' }, { kind: 'worth-knowing' }],
  [
    { area: 'picture', point: 'story' },
    { kind: 'must-fix', point: 'story' },
  ],
])('the verdict %o is sorted', (verdict, expected) => {
  expect(lookFindingKind(verdict)).toEqual(expected)
})

test.each<[string | undefined, number[]]>([
  ['Shots 2, 3 and 5 are blank, and shot 7 is cut off at 2.5 s', [2, 3, 5, 7]],
  ['shots 4, 1, and 10', [1, 4, 10]],
  ['shot 2 and 3 s later, shot 2&6', [2, 6]],
  ['shot 12s, the screenshot 9 shows', [9]],
  ['the sky at 3', []],
  [undefined, []],
])('"%s" names the shots %o', (where, shots) => {
  expect(shotsNamedIn(where)).toEqual(shots)
})

const plate = { file: 'plate_01.png', key: '0123456789abcdef0123' }
const painters = paintersByShot({
  plates: [
    { ...plate, shot: 1, painter: 'klein' },
    { ...plate, shot: 2, painter: 'grok' },
    { ...plate, shot: 3, painter: 'missing', why: 'not_painted' },
    { ...plate, shot: 4, painter: 'grok' },
  ],
})

test.each([
  [
    'shot 1',
    {},
    true,
    'Shot 1 was painted by klein, and the plan does not say which plate it is on, so it stays as it is. Look at it and decide.',
  ],
  [
    'shots 1, 2 and 4',
    {},
    false,
    "Shots 2 and 4 were painted by Grok, and Grok's plates are never painted again, so they stay as they are. Look at them and decide.",
  ],
  [
    'shots 1 and 2',
    { cutOff: true },
    true,
    'Shots 1 and 2 were painted by klein, and the plan does not say which plate they are on, so they stay as they are. Look at them and decide.',
  ],
  [
    'shot 3',
    { cutOff: true },
    false,
    'This needs a new painting, and no plate klein painted is named, so nothing is painted again. Look at it and decide.',
  ],
  [
    'the sky',
    {},
    false,
    'This needs a new painting, and no plate klein painted is named, so nothing is painted again. Look at it and decide.',
  ],
])('%s, %o: may be painted again is %s', (where, options, allowed, refusal) => {
  const verdict = repaintVerdict(where, painters, options)
  expect(verdict.allowed).toBe(allowed)
  expect(repaintRefusal(verdict)).toBe(refusal)
})
