import { expect, test } from 'vitest'
import { readPictureList } from './picture-list.ts'

function picture(position: number, changes = {}) {
  return { position, number: 7 - position, size: 9, width: 4, height: 5, ratio: '4:5', ...changes }
}

test('pictures read in their order, whatever their numbers', () => {
  const pictures = [picture(1), picture(2)]
  expect(readPictureList({ pictures })).toEqual({ ok: true, value: pictures })
})

test.each([
  [[picture(1), picture(3)], 'The pictures are not in order.'],
  [[picture(1), picture(3, { ratio: '1:1' })], 'Picture 2 is not one this app can show.'],
  [undefined, 'It did not list the pictures.'],
])('%# a list of pictures is refused', (pictures, problem) => {
  expect(readPictureList({ pictures })).toEqual({ ok: false, problems: [problem] })
})
