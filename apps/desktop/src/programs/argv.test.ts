import { expect, test } from 'vitest'
import { argv } from './argv.ts'

test('values stay whole whatever they hold, join the text they touch, and lists are spread', () => {
  expect(argv`-i ${'a b -y.mp4'} -map ${2}:a
    ${['-t', '1 2']} ${[]} -vf ${'x'},${'y'} ${''}`).toEqual([
    '-i',
    'a b -y.mp4',
    '-map',
    '2:a',
    '-t',
    '1 2',
    '-vf',
    'x,y',
    '',
  ])
})
