/*
 * Answers a request for a quote picture with one of six ready quotes. The quote, its author, the
 * look and the mood go out beside the copy, and `postWords` turns the rest of the chosen piece
 * into captions for each platform.
 */
import { type AnswerKind, asksFor, choiceOf } from './answer-kind.ts'
import { type PostCopy, postWords } from './post-words.ts'

/**
 * The title does more than name the piece: its letters pick the language of the Instagram ending,
 * and its length picks which one. "Cervantes on bread" has 18 characters, and 18 % 4 = 2 gives the
 * third English ending, so rewording a title can change its caption.
 */
type Quote = PostCopy & {
  readonly quote: string
  /**
   * Missing for two of the quotes, whose answers then hold `author` as undefined.
   */
  readonly author?: string
  readonly look: string
  readonly mood: string
}

/**
 * The order of the tags matters: Facebook gets the first three, TikTok the first four and X just
 * the first. They are split at each single space, so a double one would make an empty tag.
 */
const QUOTES: readonly Quote[] = [
  {
    quote: 'All sorrows are less with bread.',
    author: 'Miguel de Cervantes',
    look: 'clay',
    mood: 'warm',
    suits: /bread|bak|loa[fv]/i,
    title: 'Cervantes on bread',
    caption: 'Four hundred years old and still the best advice we know.',
    story:
      'We keep this line from Don Quixote pinned above the counter. It has yet to be proved wrong. If the week has been long, there is a warm slice here for you.',
    tease: 'The oldest cure for a bad day.',
    tags: 'bread quotes cervantes comfortfood bakery',
  },
  {
    quote: 'Adopt the pace of nature: her secret is patience.',
    author: 'Ralph Waldo Emerson',
    look: 'forest',
    mood: 'calm',
    suits: /patien|slow|garden|calm/i,
    title: 'The pace of nature',
    caption: 'Nothing worth having was ever hurried into being good.',
    story:
      'Dough rises when it is ready, and not a minute before. Emerson knew it without ever working a night shift. What are you giving time to this week?',
    tease: 'Read this one slowly.',
    tags: 'patience slowliving emerson quotes',
  },
  {
    quote: 'The morning belongs to whoever lit the oven.',
    look: 'midnight',
    mood: 'hopeful',
    suits: /morning|night|oven|early/i,
    title: 'Whoever lit the oven',
    caption: 'For everyone whose day starts before the street lights go out.',
    story:
      'By the time the first bus passes, we have been here for two hours. There is a kind of quiet at that hour that we would not swap for a lie-in. Good morning to all the early ones.',
    tease: 'If you are up before five, this is yours.',
    tags: 'earlymorning bakerslife freshbread morningmotivation',
  },
  {
    quote: 'With bread and wine you can walk your road.',
    author: 'Spanish proverb',
    look: 'paper',
    mood: 'warm',
    suits: /simple|travel|table/i,
    title: 'Enough for the road',
    caption: 'Most days ask for less than we pack for them.',
    story:
      'Walkers in Spain have said this to each other for centuries. We like how short the list is. What would be on yours?',
    tease: 'The shortest packing list ever written.',
    tags: 'proverbs simplethings bread wordstoliveby',
  },
  {
    quote: 'A loaf is the only gift that gets bigger when you break it.',
    look: 'dusk',
    mood: 'tender',
    suits: /share|friend|guest|gift/i,
    title: 'Made to be broken',
    caption: 'Tear it, pass it on, and see how far it goes.',
    story:
      'Nobody remembers the loaf they ate alone. Bring one to a neighbour this week and stay for the first slice. The butter is up to them.',
    tease: 'Who gets the other half?',
    tags: 'breakingbread sharing neighbours bakery',
  },
  {
    quote: 'שלח לחמך על פני המים, כי ברוב הימים תמצאנו.',
    author: 'קהלת',
    look: 'midnight',
    mood: 'calm',
    title: 'שלח לחמך',
    caption: 'מה שנותנים בלב שלם מוצא את הדרך חזרה.',
    story: 'המשפט הזה תלוי אצלנו מעל הדלפק מהיום הראשון. עוד לא קרה שהוא טעה. למי תביאו כיכר השבוע?',
    tease: 'העצה הכי ותיקה שיש לנו.',
    tags: 'לחם ציטוטים מאפייה נתינה',
  },
]

export const QUOTE_PICTURE: AnswerKind = {
  name: 'quote picture',
  fits: asksFor('quote', 'look', 'captions'),
  answer({ schema, choose }) {
    // `suits` stays in `copy`, but `postWords` takes out just the five fields it names, so the
    // pattern does not reach the answer.
    const { quote, author, look, mood, ...copy } = choose(QUOTES)
    // `look` goes through `choiceOf` with the schema, while `mood` goes out exactly as written
    // above.
    return { quote, author, look: choiceOf(schema, 'look', look), mood, ...postWords(copy) }
  },
}
