/*
 * Builds further stories from the ones in STORIES by giving each of them another moral. The two
 * lists are joined by position, and each pair yields a copy of the story in which the moral's
 * fields replace the story's own. In the beats, only the one that speaks the old quote is
 * rewritten, so it must contain that quote word for word. Title, idea and the other beats stay the
 * same, which means that only the quote and its beat tell a retelling from its original.
 */
import { STORIES, type Story } from './storybook-stories.ts'

/**
 * The four picked fields overwrite those of the story. The lead is taken out before that spread
 * and is only spoken, as the sentence in front of the new quote.
 */
type Moral = Pick<Story, 'subject' | 'quote' | 'author' | 'source'> & { readonly lead: string }

/** Other morals for each story, in the stories' order. */
const MORALS: readonly (readonly Moral[])[] = [
  [
    {
      subject: 'a good deed reaches farther than its doer sees',
      lead: 'Shakespeare saw such a light from far away.',
      quote: 'How far that little candle throws his beams.',
      author: 'William Shakespeare',
      source: 'The Merchant of Venice, 1600',
    },
    {
      subject: 'easing the road for a neighbour',
      lead: 'George Eliot asked it long ago.',
      quote: 'What do we live for, if it is not to make life less difficult to each other?',
      author: 'George Eliot',
      source: 'Middlemarch, 1872',
    },
  ],
  [
    {
      subject: 'growth cannot be forced',
      lead: 'Epictetus said it of a fig, long ago.',
      quote: 'No great thing is created suddenly.',
      author: 'Epictetus',
      source: 'Discourses, book 1',
    },
    {
      subject: 'waiting belongs to the work',
      lead: 'Longfellow ended a poem with it.',
      quote: 'Learn to labor and to wait.',
      author: 'Henry Wadsworth Longfellow',
      source: 'A Psalm of Life, 1838',
    },
  ],
  [
    {
      subject: 'the countryside rewards whoever loves it',
      lead: 'Wordsworth wrote it above a river, after a walk.',
      quote: 'Nature never did betray the heart that loved her.',
      author: 'William Wordsworth',
      source: 'Tintern Abbey, 1798',
    },
    {
      subject: 'attention makes an ordinary day rich',
      lead: 'Thoreau wrote it in his journal one summer.',
      quote: 'The question is not what you look at, but what you see.',
      author: 'Henry David Thoreau',
      source: 'Journal, 1851',
    },
  ],
]

/** No two Posts of a Pipeline may share a quote or a lesson, so the stories are told again with other ones. */
export const RETELLINGS: readonly Story[] = STORIES.flatMap((story, place) =>
  (MORALS[place] ?? []).map(({ lead, ...moral }) => ({
    ...story,
    ...moral,
    beats: story.beats.map(beat =>
      beat.says.includes(story.quote) ? { ...beat, says: `${lead} ${moral.quote}` } : beat,
    ),
  })),
)
