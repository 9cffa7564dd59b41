import { expect, test } from 'vitest'
import { wordCloudBoxes } from './word-cloud-boxes.ts'

const line = (layer: number, start: string, text: string) =>
  `Dialogue: ${layer},${start},0:01:04.50,Cloud,,0,0,0,,${text}`

test("a word's box starts with its first flicker, and the author's line has none", () => {
  const [first, second, ...others] = wordCloudBoxes(
    [
      line(0, '0:01:02.00', String.raw`{\an7\pos(100,200)\fs50}yes,\Nnow`),
      line(1, '0:01:01.25', String.raw`{\an2\pos(500,400)\fs120}light`),
      line(1, '0:01:01.50', String.raw`{\an2\pos(500,400)\fs120}light`),
      line(0, '0:01:03.00', String.raw`{\an2\pos(500,400)\fs120\fsp-6}li{\c&HFF&}ght`),
      line(0, '0:01:03.00', String.raw`{\an2\pos(500,600)}— Dickens`),
    ].join('\r\n'),
  )
  expect(first).toMatchObject({
    text: 'light',
    start: 61.25,
    end: 64.5,
    x: 500 - (first?.w ?? 0) / 2,
    y: 280,
    h: 120,
  })
  expect([second, others]).toMatchObject([{ text: 'yes, now', x: 100, y: 200, h: 50 }, []])
})
