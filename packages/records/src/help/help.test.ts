import { expect, test } from 'vitest'
import {
  GETTING_STARTED,
  gettingStartedText,
  HELP,
  helpAnswers,
  helpGroups,
  helpSourceAddress,
  helpText,
} from './help.ts'
import { CONTACT_EMAIL, SITE_ADDRESS } from './site.ts'

test.each([
  ['<ul><li><strong>Reel</strong>: tall</li>\n <li>Film: wide</li></ul>', '- Reel: tall\n- Film: wide'],
  ['<p>Two  kinds:</p><ul><li>one</li></ul><p>That is all.</p>', 'Two kinds:\n\n- one\n\nThat is all.'],
  ['<a href="/privacy">privacy\npage</a>', `privacy\npage (${SITE_ADDRESS}/privacy)`],
  ['<a class="x" href="https://a.example/b">there</a>', 'there (https://a.example/b)'],
  ['<a href="mailto:a@b.example" dir="ltr">a@b.example</a>', 'a@b.example'],
  ['&amp;lt; &lt;b&gt; a&nbsp;b &ndash;', '&lt; <b> a b &ndash;'],
])('%j reads as plain text', (html, text) => {
  expect(helpText(html)).toBe(text)
})

test('both languages have the same questions and steps, in the same places', () => {
  const ids = (groups: (typeof HELP)['en']) =>
    groups.map(({ id, questions }) => [id, questions.map(({ id, autopilot }) => [id, autopilot])])
  expect(ids(HELP.he)).toEqual(ids(HELP.en))
  expect(GETTING_STARTED.he.map(({ id }) => id)).toEqual(GETTING_STARTED.en.map(({ id }) => id))
})

test.each(['en', 'he'] as const)('no mark of HTML is left in the plain text (%s)', language => {
  const texts = [...helpAnswers(language, { autopilotOpen: true }), ...gettingStartedText(language)]
  for (const { text } of texts) expect(text).not.toMatch(/[<>]|&\w+;|mailto|undefined/)
  expect(texts.find(({ id }) => id === 'sign-up')?.text.split(CONTACT_EMAIL)).toHaveLength(2)
})

test('Autopilot is not spoken of until it is open', () => {
  const told = (autopilotOpen: boolean) => JSON.stringify(helpGroups('en', { autopilotOpen }))
  expect(told(true)).toContain('Autopilot')
  expect(told(false)).not.toContain('Autopilot')
})

test('an answer leads to its place on the site', () => {
  const step = { kind: 'help_source', source: 'getting_started', id: 'test' } as const
  expect(helpSourceAddress(step, 'he')).toBe(`${SITE_ADDRESS}/he/getting-started#test`)
  const question = { kind: 'help_source', source: 'help', id: 'redo' } as const
  expect(helpSourceAddress(question, 'en')).toBe(`${SITE_ADDRESS}/help#redo`)
  expect(helpSourceAddress({ ...question, source: 'guide', id: 'home.setup' }, 'en')).toBeUndefined()
})
