import { expect, test } from 'vitest'
import { coverAt, coverBlocks, readCoverScript } from './storybook-cover.ts'

const BLOCKS = coverBlocks(
  {
    shots: [
      { frames: 60, text: 'Be brave' },
      { frames: 30 },
      { frames: 60, text: 'BE BRAVE!' },
      { frames: 30, text: 'The river', start: 6, end: 6.1 },
    ],
  },
  30,
)

test.each([
  [{ quote: 'The river runs. Be brave. ' }, 4.75],
  [{ quote: 'Be brave, the river!' }, 4.75],
  [{ quote: 'Unsaid.', key_word: 'River' }, 6],
  [{ quote: 'Unsaid.', key_word: 'sea' }, 1.75],
  [{ quote: 7 }, 1.75],
])('the cover of %j is taken at %d s', (script, second) => {
  expect(coverAt(BLOCKS, readCoverScript(script))).toBe(second)
})

test('without words the cover is the first frame', () => {
  expect(coverAt([], { quote: 'Be brave.', keyWord: '' })).toBe(0)
})
