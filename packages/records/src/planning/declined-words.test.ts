import { expect, test } from 'vitest'
import { DECLINED_WORDS, declinedWords } from './declined-words.ts'
import type { FitAnswer, FoundRefusal, RequestPart } from './fit/fit-answer.ts'
import { fitTest } from './fit/fit-test.ts'

function part(kind: RequestPart['kind'], more: Partial<RequestPart> = {}): RequestPart {
  return { kind, what: kind, from: 'vellora', point: false, cannot: false, ...more }
}

function declined(refused: FoundRefusal, parts: readonly RequestPart[]) {
  const answer: FitAnswer = { refused: [refused], parts, namesKind: true, examples: [] }
  const fit = fitTest(answer, { refusals: ['no_rights', 'real_person', 'new'].map(id => ({ id, says: id })) })
  if (fit.start !== 'declined') throw new Error('The request is not declined.')
  return declinedWords(fit)
}

const point = { point: true }
const rights = { rule: 'no_rights' }
const person = { rule: 'real_person' }

test.each([
  [rights, [part('sound', point)], ['noWhole', 'rightsMusic', 'offerMusic']],
  [{ ...rights, part: 0 }, [part('sound'), part('footage', point)], ['noMusic', 'rightsMusic', 'offerMusic']],
  [{ ...rights, part: 0 }, [part('footage'), part('words', point)], ['noVideo', 'rightsVideo', 'offerVideo']],
  [{ ...rights, part: 0 }, [part('scene'), part('words', point)], ['noPart', 'rights', 'offerOther']],
  [rights, [part('sound')], ['noWhole', 'rights', 'offerOther']],
  [{ ...person, speech: true }, [part('pictures', point)], ['noWhole', 'realPerson', 'offerVoice']],
  [{ ...person, part: 0 }, [part('pictures', point)], ['noWhole', 'realPerson', 'offerOwnPictures']],
  [
    { ...person, part: 0 },
    [part('footage'), part('words', point)],
    ['noPart', 'realPerson', 'offerOwnVideos'],
  ],
  [person, [part('footage', point)], ['noWhole', 'realPerson', 'offerOwnVideos']],
  [person, [part('footage', point), part('sound')], ['noWhole', 'realPerson', 'offerVoice']],
  [
    person,
    [part('footage', point), part('sound', { from: 'member' })],
    ['noWhole', 'realPerson', 'offerOwnVideos'],
  ],
  [{ rule: 'new' }, [part('sound', point)], ['noWhole', 'listed', 'offerOther']],
] as const)('the refusal %j is told with its reason and an offer (%#)', (refused, parts, keys) => {
  const { no, reason, offer, yes, whole, text } = declined(refused, parts)
  expect([no, reason, offer]).toEqual(keys.map(key => DECLINED_WORDS[key]))
  expect(text).toBe(`${no} ${reason} ${offer}`)
  expect(yes).toBe(whole ? undefined : DECLINED_WORDS.yes)
})
