import { expect, test } from 'vitest'
import { answerHelpCall, readHelpCall } from './agent-help.ts'
import { type HelpEntry, helpEntries, helpEntryName, searchHelp } from './help-search.ts'

const GUIDES = [
  {
    target: 'calendar.slot',
    guide: { en: 'Calendar', he: 'לוח השנה' },
    note: { en: 'A dashed box is a Slot.', he: 'תיבה מקווקוות היא משבצת.' },
  },
]
const CLOSED = { autopilotOpen: false }
const ENTRIES = { en: helpEntries('en', CLOSED, GUIDES), he: helpEntries('he', CLOSED, GUIDES) }

function entryOf(id: string, titleWords: readonly string[], textWords: readonly string[] = []): HelpEntry {
  return { source: 'help', id, where: 'Group', title: id, text: id, titleWords, textWords }
}

/** What people ask on their first days. */
test.each([
  ['How do I approve a Post?', 'help:approving'],
  ['can i approve from my phone', 'help:phone'],
  ['I forgot my password', 'help:forgot-password'],
  ['does my computer have to be on', 'help:computer-on'],
  ['what is a recipe', 'help:recipe'],
  ['what does Slot missed mean?', 'help:expired'],
  ['how much do the tools cost', 'help:tool-costs'],
  ['how do I invite someone to my page', 'help:inviting'],
  ['can I undo what the agent did', 'help:agent-changes'],
  ['delete my account', 'help:deleting'],
  ['how can I upload my own video?', 'help:own-video'],
  ['how do I see my stats', 'help:stats'],
  ['turn off notifications', 'help:notifications'],
  ['how do I cancel a post', 'help:post-now'],
  ['How do I change the Cadence?', 'help:cadence'],
  ['How do I invite somebody?', 'help:inviting'],
  ['Where are my photos?', 'help:adding-files'],
  ['how do I upload pictures', 'help:own-video'],
  ['How do I remove an employee?', 'help:members'],
  ['a PDF report for a client', 'help:stats'],
  ['How do I turn on dark mode?', 'help:settings'],
  ['How many people can be on my page?', 'help:inviting'],
  ['How do I edit a scheduled post?', 'help:changing-a-post'],
  ['what is the dashed box', 'guide:calendar.slot'],
  ['איך מאשרים פוסט?', 'help:approving'],
  ['שכחתי את הסיסמה', 'help:forgot-password'],
  ['כמה זה עולה?', 'help:tool-costs'],
  ['איך אני מוחק את החשבון', 'help:deleting'],
  ['מה זה לקח', 'help:lessons'],
  ['איך מכבים התראות', 'help:notifications'],
  ['איך מתחברים ל-Canva', 'help:creative-tools'],
])('"%s" finds %s, whichever language Vellora speaks', (question, name) => {
  for (const entries of Object.values(ENTRIES)) {
    expect(searchHelp(entries, question).map(helpEntryName)).toContain(name)
  }
})

test('what Help says nothing of finds nothing', () => {
  expect(searchHelp(ENTRIES.en, 'Is there a mobile app for Android?')).toEqual([])
})

test('a word in many entries counts for less, and only where it is in the title', () => {
  const entries = (common: number) => [
    ...Array.from({ length: common - 1 }, (_, place) => entryOf(`text-${place}`, [], ['slots'])),
    entryOf('title', ['slot']),
    ...Array.from({ length: 100 - common }, (_, place) => entryOf(`other-${place}`, [], [])),
  ]
  const found = (common: number) => searchHelp(entries(common), 'slot', 100).length
  expect([found(15), found(16)]).toEqual([15, 1])
})

test('words match from four letters on, or without a Hebrew prefix letter', () => {
  const entries = [entryOf('posted', ['posted']), entryOf('adding', ['adding']), entryOf('hebrew', ['פוסט'])]
  const found = (question: string) => searchHelp(entries, question).map(({ id }) => id)
  expect(found('post')).toEqual(['posted'])
  expect(found('add-ons')).toEqual([])
  expect(found('בפוסט')).toEqual(['hebrew'])
  expect(found('What is it?')).toEqual([])
})

test('one ask is read from a call, and nothing else', () => {
  expect(readHelpCall({ search: ' two\n words ', no_answer: false })).toEqual({
    ok: true,
    value: { kind: 'help', search: 'two words' },
  })
  const long = readHelpCall({ search: 'word '.repeat(80) })
  expect(long.ok && 'search' in long.value && long.value.search.length).toBe(299)
  for (const args of [{}, { search: 'a', read: 'b' }, { read: ' ' }, { no_answer: 'true' }, null]) {
    expect(readHelpCall(args).ok).toBe(false)
  }
})

test('an entry is read by its name, and the Member is shown where the answer came from', () => {
  const answer = answerHelpCall({ kind: 'help', read: 'guide:calendar.slot' }, ENTRIES.en)
  expect(answer).toMatchObject({
    isError: false,
    shown: { kind: 'help_source', source: 'guide', id: 'calendar.slot', target: 'calendar.slot' },
  })
  expect(answer.text).toMatch(/^From a screen's Guide \(Calendar\): A dashed box is a Slot\.\n\nA dashed/)
  const unknown = answerHelpCall({ kind: 'help', read: 'Help:redo' }, ENTRIES.en)
  expect([unknown.isError, unknown.unanswered, unknown.shown]).toEqual([true, undefined, undefined])
})

test('a search shows what it found, cut where it is long', () => {
  const text = `${'word '.repeat(299)}word\nends`
  const entries = [
    { ...entryOf('long', ['word']), text },
    { ...entryOf('list', ['word']), text: 'a:\n- b' },
  ]
  const answer = answerHelpCall({ kind: 'help', search: 'word' }, entries)
  expect(answer.text).toContain('word (more when you read it)\n- help:list')
  expect(answer.text).toContain('\n  a:\n  - b\n')
  expect(answer.unanswered).toBeUndefined()
  expect(answerHelpCall({ kind: 'help', search: 'zebra' }, entries).unanswered).toBe(true)
})
