/*
 * Gives `readPartLinks` answers it must refuse for a file of 10 bytes, and checks both the
 * sentence and whether a retry may help.
 */
import { expect, test } from 'vitest'
import { readPartLinks } from './part-links.ts'

const HERE = 'http://127.0.0.1:4000'
const listUrl = `${HERE}/list`
const NOT_ADDING_UP =
  /^The online service sent links that do not add up to the video, which Vellora cannot use/

function parts(...given: readonly (readonly [number, number])[]) {
  return given.map(([partNumber, size]) => ({ partNumber, size, url: `${HERE}/${partNumber}` }))
}

// The first list adds up to 9. The second and third add up to 10, but one is out of order and the
// other has a size of -2. The last differs from the allowed origin only in its port.
test.each([
  [{ parts: parts([1, 8], [2, 1]), listUrl }, NOT_ADDING_UP, true],
  [{ parts: parts([2, 8], [1, 2]), listUrl }, NOT_ADDING_UP, true],
  [{ parts: parts([1, 12], [2, -2]), listUrl }, NOT_ADDING_UP, true],
  [{ parts: [], listUrl }, NOT_ADDING_UP, true],
  [{ parts: [{ partNumber: '1', size: 10 }], listUrl }, /sent a link that is not a part's/, true],
  [{ complete: true, size: 9 }, /sent no links to send the video with/, true],
  [{ parts: parts([1, 10]), listUrl: 'http://127.0.0.1:4001/list' }, /does not use plain http/, false],
])('links such as %j are not used', (given, sentence, retryable) => {
  const read = () => readPartLinks(given, 10, 'the video', HERE)
  expect(read).toThrow(sentence)
  expect(read).toThrow(expect.objectContaining({ retryable }))
})
