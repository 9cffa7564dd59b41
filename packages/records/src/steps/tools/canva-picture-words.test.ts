import { expect, test } from 'vitest'
import { canvaPictureWords } from './canva-picture-words.ts'

const pictures = {
  tool: 'canva',
  action: 'pictures',
  template: 'Foxes',
  input: 'words/words.json',
  width: 1080,
  height: 1350,
  safe: { x: 0, y: 0, width: 1080, height: 1350 },
  looks: { ink: { background: '#ffffff', text: '#000000', accent: '#aa0000' } },
} as const
const quote = { ...pictures, pictures: 1, standIn: { action: 'quote_picture', settings: {} } } as const
const swipe = { ...pictures, pictures: 6, standIn: { action: 'swipe_pictures', settings: {} } } as const

test('a quote is one picture, with its author as the smaller words', () => {
  expect(canvaPictureWords(quote, { quote: ' Run. ', author: 'Fox', look: 'ink' })).toEqual({
    ok: true,
    value: [{ text: 'Run.', detail: 'Fox' }],
  })
  expect(canvaPictureWords(quote, { quote: 'Run.', look: 'blue' }).ok).toBe(false)
})

test('a carousel has words for each picture, however many its Recipe was started with', () => {
  const file = {
    look: 'ink',
    hook: { text: 'One' },
    points: [{ text: 'Two', detail: 'b' }],
    ending: { text: 'Three' },
  }
  expect(canvaPictureWords(swipe, file)).toEqual({
    ok: true,
    value: [
      { text: 'One', detail: '' },
      { text: 'Two', detail: 'b' },
      { text: 'Three', detail: '' },
    ],
  })
  expect(canvaPictureWords(swipe, { ...file, points: [] }).ok).toBe(false)
})
