import { TALKING_RULES, type WordRange } from '@vellora/records/footage/talking/talking.ts'
import { keyWordsMost } from '@vellora/records/footage/talking/talking-plan.ts'
import { type AnswerKind, asksFor } from './answer-kind.ts'
import type { PostCopy } from './post-words.ts'

type Word = { readonly n: number; readonly text: string; readonly start: number }

/** What the Example's presenter says. Key words stand between stars; she takes one sentence twice. */
export const TALK: PostCopy & { readonly takes: readonly string[] } = {
  takes: [
    'Your bread gets hard because you keep it *cold.*',
    'Never put it in the',
    'Never put it in the *fridge.*',
    'Keep it in the *paper* *bag* on the *table.*',
    'After three days, splash it with *water* and bake it for *five* *minutes.*',
    'It comes out like *new,* and you will love it.',
    'Try it this *weekend,* and tell me how it went.',
  ],
  suits: /bread gets hard/i,
  title: 'Stop chilling your bread',
  caption: 'The fridge is where good bread goes stale. Here is what we do instead.',
  story:
    'Keep a loaf in a paper bag, on the table. After three days, a splash of water and five minutes in the oven bring it back.',
  tease: 'Your fridge is the problem.',
  tags: 'bread bakery kitchentips nowaste',
}

const TALK_WORDS = TALK.takes.flatMap(take => take.split(' '))
const WORD_ROW = /^(\d+) (.+) \((\d+\.\d)\)$/gm
const FIXED_PART = /keep: fixed: exactly \{"from":(\d+),"to":(\d+)\}/
const FILLER = /^(?:um|uh|er|אה)$/
/** So many words said twice in a row are a second take. */
const TAKE_WORDS = 5
const LONG_WORD = 7
const KEPT_SECONDS = 45
const TOPICS = new Map([
  ['fridge', { icon: 'warning', what: 'a warning sign' }],
  ['days', { icon: 'calendar', what: 'a calendar' }],
  ['minutes', { icon: 'alarm_clock', what: 'an alarm clock' }],
  ['money', { icon: 'money_bag', what: 'a bag of money' }],
  ['coffee', { icon: 'hot_beverage', what: 'a cup of coffee' }],
])

export function unmarked(text: string): string {
  return text.replaceAll('*', '')
}

/** Cuts fillers and first takes out of any clip. Of our own talk it also knows the spelling and the key words. */
export const TALKING_PLAN: AnswerKind = {
  name: 'talking plan',
  fits: asksFor('keep', 'cut', 'hook'),
  answer({ prompt }) {
    const words = Array.from(prompt.matchAll(WORD_ROW), ([, n, text = '', start]) => ({
      n: Number(n),
      text: bare(text),
      start: Number(start),
    }))
    const keep = keptPart(prompt, words)
    const cut = cutsIn(words.slice(keep.from, keep.to + 1))
    const kept = words.filter(({ n }) => contains(keep, n) && !cut.some(range => contains(range, n)))
    const written = kept.flatMap(({ n, text }) => {
      const own = TALK_WORDS[n]
      return own !== undefined && bare(own) === text ? [{ n, own }] : []
    })
    const isTalk = written.length > kept.length / 2
    const key = isTalk
      ? written.filter(({ own }) => own.includes('*'))
      : kept.filter(({ text }) => text.length >= LONG_WORD)
    const opening = kept.slice(0, 4).map(({ text }) => text)
    return {
      keep,
      cut,
      key: key.map(({ n }) => n).slice(0, keyWordsMost(kept.length)),
      topics: kept.flatMap(({ n, text }) => (TOPICS.has(text) ? [{ word: n, ...TOPICS.get(text) }] : [])),
      hook: isTalk ? TALK.title : opening.join(' '),
      more: [],
      spelling: isTalk ? written.map(({ n, own }) => ({ word: n, text: unmarked(own) })) : [],
    }
  },
}

function keptPart(prompt: string, words: readonly Word[]): WordRange {
  const [, from, to] = FIXED_PART.exec(prompt)?.map(Number) ?? []
  if (from !== undefined && to !== undefined) return { from, to }
  const isWhole = prompt.includes(`${TALKING_RULES.keepWholeUpTo} seconds or less is kept whole`)
  return { from: 0, to: words.findLastIndex(({ start }) => isWhole || start < KEPT_SECONDS) }
}

function cutsIn(words: readonly Word[]) {
  const takeAt = (at: number) => words.slice(at, at + TAKE_WORDS).map(({ text }) => text)
  const cuts: (WordRange & { readonly why: string })[] = []
  for (const [at, { n, text }] of words.entries()) {
    if (cuts.some(range => contains(range, n))) continue
    if (FILLER.test(text)) cuts.push({ from: n, to: n, why: 'filler' })
    else if (takeAt(at).join() === takeAt(at + TAKE_WORDS).join()) {
      cuts.push({ from: n, to: n + TAKE_WORDS - 1, why: 'repeat' })
    }
  }
  return cuts
}

function contains({ from, to }: WordRange, n: number): boolean {
  return n >= from && n <= to
}

function bare(word: string): string {
  return word.toLowerCase().replace(/[^\p{L}\p{N}']/gu, '')
}
