/*
 * Checks the reading of chat Markdown at two levels: pieces within a line through readChatInline,
 * and blocks through readChatMarkdown, with the plain text that chatBlocksText copies from them.
 * Results are flattened into short strings, so that each table row shows its input beside its
 * outcome.
 */
import { expect, test } from 'vitest'
import { type ChatBlock, chatBlocksText, readChatMarkdown } from './chat-blocks.ts'
import { type ChatPiece, readChatInline } from './chat-inline.ts'

/**
 * Writes nested pieces as kind(inside), calling itself for pieces with children, so "**b *c***"
 * becomes "strong(b em(c))". A link also shows its address, as that can differ from its words.
 */
function sketch(pieces: readonly ChatPiece[]): string {
  return pieces
    .map(piece => {
      if (piece.kind === 'text') return piece.text
      if (piece.kind === 'break') return '<br>'
      const inside = 'children' in piece ? sketch(piece.children) : piece.text
      return `${piece.kind}(${inside}${piece.kind === 'link' ? ` > ${piece.href}` : ''})`
    })
    .join('')
}

const kindsOf = (blocks: readonly ChatBlock[]) => blocks.map(({ kind }) => kind).join(' ')

// Many rows guard text that merely looks like a mark: underscores within a name, inch marks, and
// the double quotes inside Hebrew abbreviations. Links with a refused address keep their label as
// plain text.
test.each([
  ['a **b *c*** and *d **e** f*', 'a strong(b em(c)) and em(d strong(e) f)'],
  ['snake_case_name, _this_ and _not_this', 'snake_case_name, em(this) and _not_this'],
  ['2 * 3 \\*4\\* `a*b*`\nc', '2 * 3 *4* code(a*b*)<br>c'],
  ['**open and `open', '**open and `open'],
  ['see (https://a.example/x).', 'see (link(https://a.example/x > https://a.example/x)).'],
  [
    '(https://a.example/Bread_(band))',
    '(link(https://a.example/Bread_(band) > https://a.example/Bread_(band)))',
  ],
  ['HTTP://a.example [b](HTTP://b.example/(c) "title")', 'HTTP://a.example link(b > http://b.example/(c))'],
  ['[a](javascript:alert(1)) [b](file:///etc/passwd) [c](https://good.example@evil.example)', 'a b c'],
  ['<img src=x onerror=alert(1)>', '<img src=x onerror=alert(1)>'],
  ['"Fresh today", "a", 5"x7" and " b "', 'quoted(Fresh today), "a", 5"x7" and " b "'],
  ['דו"ח: 3 ק"ג, 45 ש"ח כולל מע"מ', 'דו"ח: 3 ק"ג, 45 ש"ח כולל מע"מ'],
  ['"לחם בת"א" עולה ב"תפריט"', 'quoted(לחם בת"א) עולה בquoted(תפריט)'],
  [
    '#TikTok on tiktok and X, not #2, x or youtube.com',
    'tag(#TikTok) on platform(tiktok) and platform(X), not #2, x or youtube.com',
  ],
])('%s', (text, expected) => {
  expect(sketch(readChatInline(text, false))).toBe(expected)
})

test('marks that are not closed yet are hidden while the message is written', () => {
  // The marks vanish without styling anything: the words come out as plain text, not as strong or
  // code.
  expect(sketch(readChatInline('**open and `open', true))).toBe('open and open')
})

// A rule copies as nothing, so the second row has four kinds but three copied parts. Its code has
// no closing fence and runs to the end. In the third row the items are renumbered from 3, whatever
// the later markers say.
test.each([
  [' \n\n', '', ''],
  [
    '### **Plan**\nfirst\n  second\n---\n```js\n**a**\n\nb',
    'heading paragraph rule code',
    'Plan|first\nsecond|**a**\n\nb',
  ],
  ['3. a\n3. b\nlazy\n\n3. c\n   - d\n\nafter', 'list paragraph', '3. a\n4. b\n   lazy\n5. c\n   - d|after'],
  ['- a\n1. b', 'list list', '- a|1. b'],
  ['> - a\n> - b', 'quote', '> - a\n> - b'],
  ['- **Week 1 · 20–26 Oct** — Bread.\n  More.', 'timeline', '- Week 1 (20–26 Oct): Bread.\n   More.'],
  ['- Day 1: a\n- **Day 2**', 'timeline', '- Day 1: a\n- Day 2'],
  ['- **Week 1** — Bread.', 'list', '- Week 1 — Bread.'],
  [
    '- **Crumbs** — Close shots.\n- **Hands (slow)** — Kneading.',
    'list',
    '- Crumbs — Close shots.\n- Hands (slow) — Kneading.',
  ],
])('blocks are read and copied: %j', (text, kinds, copied) => {
  const blocks = readChatMarkdown(text)
  expect([kindsOf(blocks), chatBlocksText(blocks).join('|')]).toEqual([kinds, copied])
})

// The same text read as finished is a plain list, because "**Wee" is then no label and one such
// item is enough to undo the timeline.
test('a timeline stays one while its last label is being written', () => {
  const text = '- **Week 1 · 20 Oct** — a\n- **Wee'
  expect(readChatMarkdown(text, true)).toMatchObject([
    { steps: [{ when: '20 Oct' }, { title: [{ text: 'Wee' }] }] },
  ])
  expect(kindsOf(readChatMarkdown(text))).toBe('list')
})

// Marks such as ">" open a new level each time, so 20,000 of them would exhaust the call stack if
// nesting had no limit.
test.each(['>', '- ', '*', '**a', '[', '_a ', '"', '`', ' \n'])(
  'a flood of %j reads without overflowing',
  mark => {
    expect(() => chatBlocksText(readChatMarkdown(`${mark.repeat(20_000)}x`, true))).not.toThrow()
  },
)
