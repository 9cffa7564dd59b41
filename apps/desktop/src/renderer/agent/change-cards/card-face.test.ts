import { expect, test } from 'vitest'
import { type CardFace, withSubject } from './card-face.ts'

const DECLINED: CardFace = {
  tone: 'ask',
  title: 'Post now?',
  body: 'rows',
  buttons: [],
  notes: ['Not posted.'],
}

test.each<[string, Partial<CardFace>, string | undefined, string | undefined]>([
  ['was declined', {}, undefined, 'Rye at dawn'],
  ['was declined, with the name in a row', {}, 'Rye at dawn on X', undefined],
  ['still asks', { body: 'whole' }, undefined, undefined],
])('a card that %s names its Post once', (_, face, to, sub) => {
  expect(withSubject({ ...DECLINED, ...face }, 'Rye at dawn', to === undefined ? [] : [{ to }]).sub).toBe(sub)
})
