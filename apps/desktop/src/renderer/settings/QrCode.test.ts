import { createCanvas, loadImage } from '@napi-rs/canvas'
import jsqr from 'jsqr'
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { QrCode } from './QrCode.tsx'

test("a phone's camera reads the code", async () => {
  const [size, text] = [184, `https://site.example/phone#code=${'aZ-_9'.repeat(8)}`]
  const drawn = renderToStaticMarkup(createElement(QrCode, { text, size, label: 'Code' }))
  const picture = await loadImage(
    Buffer.from(drawn.replace('<svg ', '<svg xmlns="http://www.w3.org/2000/svg" ')),
  )
  const context = createCanvas(size, size).getContext('2d')
  context.drawImage(picture, 0, 0, size, size)
  expect(jsqr.default(context.getImageData(0, 0, size, size).data, size, size)?.data).toBe(text)
})
