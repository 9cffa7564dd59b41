import { join } from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import { parsePalettes } from '@vellora/records/compositions/motion-promo/motion-promo-render.ts'
import { expect, test, vi } from 'vitest'
import { usable } from '../../../runner/step-io.ts'
import { SHIPPED_FONTS } from '../fixtures/test-drawing.ts'
import { promoProps } from '../fixtures/test-props.ts'
import { promoComposition } from './composition-promo.ts'
import { canvasStage, contextOf } from './renderer/canvas-stage.ts'

/** Only the words are red, so that the shapes in the corners don't count. */
const RED_WORDS = { background: '#000000', ink: '#ff0000', accent: '#00ff00', onAccent: '#ff0000' }

test.each([
  [
    'far wider than their estimate',
    'WWWWWWWWWWWWWW MMMM WWWWW MMMMMM',
    'Wide words, and a good many more of them than fit in a row',
  ],
  ['in Hebrew', 'הלחם הטוב נגמר בתשע', 'להצטרף ל-Bread Club'],
])(
  'words %s rest inside the safe area in every scene, and are there on the first frame',
  async (_, headline, detail) => {
    const props = { ...promoProps(headline, detail), palette: RED_WORDS }
    const film = promoComposition(props)
    const painter = film.prepare(
      await canvasStage(film, { fontsFolder: join(SHIPPED_FONTS, 'post'), publicFolder: '' }),
    )
    const canvas = createCanvas(props.width, props.height)
    const { left, right, top, bottom } = props.safe
    for (const frame of [0, 149, 224, 299]) {
      painter.paint(contextOf(canvas), frame)
      const pixels = canvas.data()
      const ink = { inside: 0, outside: 0 }
      for (let at = 0; at < pixels.length / 4; at++) {
        const [x, y] = [at % props.width, Math.floor(at / props.width)]
        if ((pixels[4 * at] ?? 0) > 128)
          ink[x >= left - 2 && x <= right + 2 && y >= top && y <= bottom ? 'inside' : 'outside']++
      }
      expect(ink, `frame ${frame}`).toEqual({ inside: expect.toSatisfy(count => count > 5000), outside: 0 })
    }
  },
)

test('a colour too faint for letters is that of the shapes', async () => {
  const navyAndWhite = { background: '#ffffff', ink: '#1d3557', accent: '#1d3557', onAccent: '#ffffff' }
  const { own: palette } = usable(parsePalettes({ own: { ...navyAndWhite, shapes: '#f4a261' } }))
  const props = promoProps('Bread', 'Sold')
  const film = promoComposition({ ...props, ...(palette && { palette }) })
  const painter = film.prepare(
    await canvasStage(film, { fontsFolder: join(SHIPPED_FONTS, 'post'), publicFolder: '' }),
  )
  const canvas = createCanvas(props.width, props.height)
  painter.paint(contextOf(canvas), 0)
  const corner = 4 * (props.width - 1)
  expect([...canvas.data().subarray(corner, corner + 3)]).toEqual([0xf4, 0xa2, 0x61])
})

test('a figure in very tall letters does not run into the words under it', async () => {
  const font = { family: 'Rock Salt', weight: 400, width: 1 }
  const film = promoComposition({ ...promoProps('Bread', 'Sold'), palette: RED_WORDS, font })
  const painter = film.prepare(
    await canvasStage(film, { fontsFolder: join(SHIPPED_FONTS, 'post'), publicFolder: '' }),
  )
  const { width, height } = film.size
  const canvas = createCanvas(width, height)
  painter.paint(contextOf(canvas), 224)
  const pixels = canvas.data()
  // Between the product's name and the captions, clear of the shapes.
  const rowsOf = (channel: number) =>
    Array.from({ length: 750 }, (_, row) => 450 + row).filter(y =>
      Array.from({ length: width }, (_, x) => pixels[4 * (y * width + x) + channel] ?? 0).some(
        value => value > 128,
      ),
    )
  const [words, figure] = [rowsOf(0), rowsOf(1)]
  expect(words[0]).toBeGreaterThan(figure.at(-1) ?? Infinity)
})

test.each(['10 000', '007'])(
  'a figure written %s has all its digits once it has counted up',
  async figure => {
    const props = promoProps('Bread', 'Sold')
    const scenes = props.scenes.map(scene => (scene.kind === 'stat' ? { ...scene, headline: figure } : scene))
    const film = promoComposition({ ...props, scenes })
    const painter = film.prepare(
      await canvasStage(film, { fontsFolder: join(SHIPPED_FONTS, 'post'), publicFolder: '' }),
    )
    const context = contextOf(createCanvas(props.width, props.height))
    const painted = vi.spyOn(context, 'fillText')
    painter.paint(context, 224)
    expect(painted.mock.calls.map(([text]) => text)).toEqual(expect.arrayContaining(figure.split(' ')))
  },
)

test.each([
  ['under', {}],
  ['over', { captionsOnTop: true }],
] as const)('the captions can stand %s the scenes', async (side, place) => {
  const captions = [{ from: 0, frames: 300, words: [{ text: 'heard', from: 0 }] }]
  const film = promoComposition({ ...promoProps('Bread', 'Sold'), captions, ...place })
  const painter = film.prepare(
    await canvasStage(film, { fontsFolder: join(SHIPPED_FONTS, 'post'), publicFolder: '' }),
  )
  const canvas = createCanvas(film.size.width, film.size.height)
  const rows = new Map<string, number>()
  vi.spyOn(contextOf(canvas), 'fillText').mockImplementation(text =>
    rows.set(text, canvas.getContext('2d').getTransform().f),
  )
  for (const frame of [70, 140]) {
    painter.paint(contextOf(canvas), frame)
    const [caption = 0, scene = 0] = [rows.get('heard'), rows.get('Bread')]
    expect(caption < scene).toBe(side === 'over')
  }
})

test('long words are said in parts, not made small', async () => {
  const texts = ['Selbstverständlich', 'funktioniert', 'unsere', 'Terminvereinbarung']
  const words = texts.map((text, place) => ({ text, from: 20 * place }))
  const film = promoComposition({
    ...promoProps('Bread', 'Sold'),
    captions: [{ from: 0, frames: 100, words }],
  })
  const painter = film.prepare(
    await canvasStage(film, { fontsFolder: join(SHIPPED_FONTS, 'post'), publicFolder: '' }),
  )
  const context = contextOf(createCanvas(film.size.width, film.size.height))
  const shown: string[][] = []
  for (const frame of [10, 30, 50, 90]) {
    const said: string[] = []
    vi.spyOn(context, 'fillText').mockImplementation(text => {
      if (!texts.includes(text)) return
      said.push(text)
      expect(context.font).toContain('70px')
    })
    painter.paint(context, frame)
    shown.push(said)
  }
  expect(shown).toEqual([[texts[0]], [texts[1]], texts.slice(1, 3), [texts[3]]])
})
