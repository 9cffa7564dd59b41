/*
 * Reads the words of a Post out of a script and holds them to the Pipeline's rules: words to
 * avoid, the length of the title, the Credit and quotes used before. readPostText turns an unknown
 * value into a PostText or a list of problems, and checkPipelineRules runs one helper per rule on
 * that text. checkWrittenWords joins the two for a step that has just written the words. Texts are
 * brought to a plain form before they are compared, while the findings show them as they were
 * written.
 */
import { type Platform, platformName } from '../channels/channel.ts'
import { escapeRegExp } from '../core/escape-reg-exp.ts'
import { joinedWithAnd } from '../core/joined-words.ts'
import { areStrings, isNotBlank, isRecord, type ReadResult, unreadable } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { captionHasCredit } from '../footage/clip/clip-credit.ts'
import { type AgentCaption, agentCaptionList } from '../posts/captions/agent-captions.ts'
import type { Finding } from './checks.ts'
import { isolateQuoted } from './said-in-language.ts'
import { worded, wordedApart } from './words/worded.ts'

/**
 * The title must stay under this, not at it: 69 characters pass and 70 fail.
 */
export const TITLE_UNDER_CHARACTERS = 70

/** A Post's words, as the Pipeline's rules are held to them. */
export type PostText = {
  readonly quote: string
  readonly narration: string
  readonly title: string
  readonly caption: string
  readonly hashtags: readonly string[]
  /** The captions written for single platforms. */
  readonly platforms?: readonly (AgentCaption & { readonly platform?: Platform })[]
  /** For YouTube. */
  readonly description?: string
}

export type PostTextRules = {
  readonly wordsToAvoid: readonly string[]
  /** How many of the latest Posts a quote must not repeat. */
  readonly quoteMemory: number
  /** The Creator that every caption must name. */
  readonly credit?: string
}

const TEXT_FIELDS = [
  { name: 'quote', isNeeded: true },
  { name: 'narration', isNeeded: true },
  { name: 'title', isNeeded: false },
  { name: 'caption', isNeeded: false },
] as const

/** Reads the words that a script gives its Post. */
export function readPostText(value: unknown): ReadResult<PostText> {
  if (!isRecord(value)) return unreadable(t('The script is not an object.'))
  const problems: string[] = []
  // Each text starts empty, so a title or caption that the script leaves out reads as ''. The
  // rules below can then take them as strings.
  const texts = { quote: '', narration: '', title: '', caption: '' }
  for (const { name, isNeeded } of TEXT_FIELDS) {
    const text = value[name]
    // A needed text must hold more than blanks, while an optional one may be empty. It is stored
    // as it stands, with any blanks around it.
    const isRead = isNeeded ? isNotBlank(text) : typeof text === 'string'
    // An optional text is a problem only when it is there and is no string: a title of null or 7
    // is told, a missing one is not. The second `typeof` is for the compiler, which cannot see
    // through the choice above.
    if (isRead && typeof text === 'string') texts[name] = text
    else if (isNeeded || text !== undefined) problems.push(t('The script has no {name} as text.', { name }))
  }
  // The default stands in for undefined only; a null goes on to `areStrings` as it is.
  const { hashtags = [] } = value
  if (!areStrings(hashtags)) {
    return { ok: false, problems: [...problems, t("The script's hashtags are not a list of text.")] }
  }
  if (problems.length > 0) return { ok: false, problems }
  const platforms = agentCaptionList(value.captions)
  // Captions for single platforms are optional, so no problem is told about them here. When none
  // can be read, the `platforms` key is left out.
  return { ok: true, value: { ...texts, hashtags, ...(platforms.length > 0 && { platforms }) } }
}

/** Holds a Post's words to the Pipeline's rules. The past quotes stand oldest first. */
export function checkPipelineRules(
  post: PostText,
  rules: PostTextRules,
  pastQuotes: readonly string[],
): readonly Finding[] {
  // The findings keep this order, and a helper that answers undefined adds none. The helpers leave
  // out the owner, which is the same for the four of them and is put on here.
  return [
    avoidedWords(post, rules),
    longTitle(post),
    missingCredit(post, rules),
    repeatedQuote(post, rules, pastQuotes),
  ].flatMap(found => (found ? [{ owner: 'narration', ...found }] : []))
}

/** The same for words as the step that wrote them left them. `read` is asked again for the Hebrew of what is wrong. */
export function checkWrittenWords(
  read: () => ReadResult<PostText>,
  rules: PostTextRules,
  fix: string,
): readonly Finding[] {
  // The text is checked without past quotes, so a repeated quote is not found at this point. When
  // reading fails, `problems` reads again each time it is called, so that the sentences are made
  // anew in the language being worded.
  const text = read()
  if (text.ok) return checkPipelineRules(text.value, rules, [])
  const problems = () => {
    const again = read()
    return again.ok ? '' : again.problems.join(' ')
  }
  return [{ owner: 'script', ...worded(problems), fix }]
}

/** A quote as two of them are compared: without case and punctuation. */
export function quoteWords(quote: string): string {
  // The apostrophes are made straight first: the next step keeps only letters, digits and the
  // straight one, and would turn a curly one into a blank. "DON’T   stop!" becomes "don't stop".
  return withPlainApostrophes(quote.toLowerCase())
    .replace(/[^\p{L}\p{N}']+/gu, ' ')
    .trim()
}

type Broken = Omit<Finding, 'owner'>

function avoidedWords(post: PostText, { wordsToAvoid }: PostTextRules): Broken | undefined {
  const parts = partsOf(post)
  // A hashtag is one closed-up word, so a phrase with blanks would not be found in it as text.
  // Closed up as well, "free gift" and "#FreeGift" are both "freegift". This needs the whole
  // hashtag to match: "sale" does not fit "#BigSale".
  const hashtags = new Set(
    hashtagListsOf(post)
      .flat()
      .map(hashtag => closedUp(avoidedForm(hashtag))),
  )
  const found = wordsToAvoid.flatMap(written => {
    const word = avoidedForm(written)
    // A rule of only blanks or "#" has nothing left to look for. It must stop here, as an empty
    // pattern would match in almost any text.
    if (word === '') return []
    const isUsed = usesWord(word)
    const names = parts
      .filter(({ name, text }) => isUsed(text) || (name === 'hashtags' && hashtags.has(closedUp(word))))
      .map(({ name }) => name)
    return names.length > 0 ? [{ word: written.trim(), names }] : []
  })
  if (found.length === 0) return undefined
  const problem = (list: readonly string[]) =>
    t('The Post uses {words} the Pipeline avoids: {list}.', {
      words: found.length === 1 ? 'a word' : 'words',
      list: list.join(', '),
    })
  // The first wording says where each word was found. The second leaves the places out, as their
  // names are English, and sets each quoted word apart from the text around it.
  return {
    ...wordedApart(
      () => problem(found.map(({ word, names }) => `"${word}" (in the ${joinedWithAnd(names)})`)),
      () => problem(found.map(({ word }) => isolateQuoted(`"${word}"`))),
    ),
    fix: `Write it again without ${found.map(({ word }) => `"${word}"`).join(', ')}.`,
  }
}

function longTitle({ title }: PostText): Broken | undefined {
  // Counts code points instead of string units, so an emoji such as a cat is 1 and not 2. An emoji
  // joined from several code points still counts as several.
  const { length } = Array.from(title.trim())
  if (length < TITLE_UNDER_CHARACTERS) return undefined
  return {
    ...worded(() =>
      t('The title is {length} characters; a title must be under {most}.', {
        length,
        most: TITLE_UNDER_CHARACTERS,
      }),
    ),
    fix: `Write a title of fewer than ${TITLE_UNDER_CHARACTERS} characters.`,
  }
}

function missingCredit(post: PostText, { credit = '' }: PostTextRules): Broken | undefined {
  const creator = credit.trim()
  // Without a Creator to name, or with a blank one, the rule does not apply.
  if (creator === '') return undefined
  const { caption, description, platforms = [] } = post
  // What has to name the Creator differs by field. A blank caption is passed over, a description
  // counts as soon as it is there, even when empty, and each platform's caption counts, blank or
  // not.
  const captions = [
    ...(isNotBlank(caption) ? [{ name: 'the caption', text: caption }] : []),
    ...(description === undefined ? [] : [{ name: 'the YouTube description', text: description }]),
    ...platforms.map(({ platform, caption: text }) => ({
      name: platform ? `the ${platformName(platform)} caption` : "a platform's caption",
      text,
    })),
  ]
  const without = captions.filter(({ text }) => !captionHasCredit(text, creator)).map(({ name }) => name)
  if (without.length === 0) return undefined
  // One name takes "does" and several take "do". The shapes in problem-shapes.ts spell out both,
  // so this sentence and those must change together.
  const verb = without.length === 1 ? 'does' : 'do'
  return {
    ...wordedApart(
      () => `The Credit is missing: ${joinedWithAnd(without)} ${verb} not name ${creator}.`,
      () => t('The Credit is missing: not every caption names {creator}.', { creator }),
    ),
    fix: `Name ${creator} in every caption: the Credit line is added under each one.`,
  }
}

function repeatedQuote(
  { quote }: PostText,
  { quoteMemory }: PostTextRules,
  pastQuotes: readonly string[],
): Broken | undefined {
  const words = quoteWords(quote)
  // A memory of 0 has to stop here: `slice(-0)` is `slice(0)` and would compare with the whole
  // past. A quote without letters or digits comes out empty and is not compared either.
  if (!(quoteMemory > 0) || words === '') return undefined
  // The latest quotes stand at the end, so a memory of 3 takes the last three, or the whole list
  // when it is shorter.
  if (!pastQuotes.slice(-quoteMemory).some(past => quoteWords(past) === words)) return undefined
  return {
    ...worded(() =>
      t('The quote "{quote}" was used in one of the Pipeline\'s last {quoteMemory} Posts.', {
        quote,
        quoteMemory,
      }),
    ),
    fix: `Choose a quote that none of the Pipeline's last ${quoteMemory} Posts used.`,
  }
}

function partsOf(post: PostText): readonly { readonly name: string; readonly text: string }[] {
  const { quote, narration, title, caption, platforms = [] } = post
  // The names are shown in the finding, in this order. The captions of the platforms are joined to
  // the Post's own under one name, so a word found in several of them is told once as "caption".
  return [
    { name: 'quote', text: quote },
    { name: 'narration', text: narration },
    { name: 'title', text: title },
    { name: 'caption', text: [caption, ...platforms.map(own => own.caption)].join('\n') },
    { name: 'hashtags', text: hashtagListsOf(post).flat().join(' ') },
  ]
}

function hashtagListsOf({ hashtags, platforms = [] }: PostText): readonly (readonly string[])[] {
  return [hashtags, ...platforms.map(own => own.hashtags)]
}

/** Hebrew writes "and" and "the" onto the word. */
const HEBREW_AND_THE = '(?:ו?ה?(?=[א-ת]))?'

/** Tells whether a text uses a word or phrase by itself, not inside a longer word. */
function usesWord(word: string): (text: string) => boolean {
  // Splits at any run of blanks and joins again with `\s+`, so "free  gift" also finds "free" and
  // "gift" with a line break between them. Each word may carry its own Hebrew prefix, and is
  // escaped so that its signs are not read as a pattern.
  const words = withPlainApostrophes(word).split(/\s+/)
  const phrase = words.map(each => HEBREW_AND_THE + escapeRegExp(each)).join('\\s+')
  // The looks to either side take letters and digits of any script and "_" as part of a word; `\b`
  // would know only the Latin ones. The pattern has no `g` flag, so it keeps no position and can
  // be used on one text after another.
  const pattern = new RegExp(`(?<![\\p{L}\\p{N}_])${phrase}(?![\\p{L}\\p{N}_])`, 'iu')
  return text => pattern.test(withPlainApostrophes(text))
}

function avoidedForm(word: string): string {
  // Trimmed twice, because blanks may stand before the "#" and after it: " # sale " becomes
  // "sale".
  return word.trim().replace(/^#+/, '').trim()
}

function closedUp(text: string): string {
  return withPlainApostrophes(text.toLowerCase()).replace(/\s+/g, '')
}

function withPlainApostrophes(text: string): string {
  return text.replaceAll('’', "'")
}
