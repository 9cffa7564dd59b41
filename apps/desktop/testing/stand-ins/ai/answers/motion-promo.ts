/*
 * Writes a promo in three answers: a brief, a narration, and the scenes timed to that narration.
 * The narration is the scenes' sentences joined together, so `PROMO_SCENES` can recognise the
 * promo by the words that were heard, and can place each scene by counting the words before it.
 * Nothing is remembered between the answers, so both must draw on the same sentences.
 */
import { type AnswerKind, asksFor, choiceOf } from './answer-kind.ts'
import { type PostCopy, postWords } from './post-words.ts'

type Scene = {
  /**
   * Left out of the scenes answer, but its word count decides where the later scenes start.
   */
  readonly narration: string
  readonly kind: string
  readonly headline: string
  readonly detail?: string
  readonly icon?: string
}
type Promo = PostCopy & { readonly scenes: readonly Scene[] }

const ANIMATIONS = ['rise', 'wipe', 'pop', 'slide']
/**
 * The captured number is not used: the order of the rows is what counts.
 */
const NUMBERED_WORD = /^(\d+): (\S+) \(/gm

/** The narration is what the scenes say, in words that the stand-in's hearing knows. */
const PROMOS: readonly Promo[] = [
  {
    scenes: [
      { narration: 'The good bread is always gone by nine.', kind: 'hook', headline: 'Gone by nine. Again.' },
      {
        narration: 'Now we keep a warm loaf with your name on it.',
        kind: 'feature',
        headline: 'Your loaf is saved',
        detail: 'Warm, and with your name on it',
        icon: 'heart',
      },
      {
        narration: 'Walk past the line, and take it home.',
        kind: 'feature',
        headline: 'Skip the line',
        detail: 'Walk in, pick it up, go',
        icon: 'bolt',
      },
      {
        narration: 'One order covers your whole week.',
        kind: 'stat',
        headline: '7',
        detail: 'warm mornings from one order',
      },
      {
        narration: 'Join the bread club today.',
        kind: 'cta',
        headline: 'Never miss a loaf',
        detail: 'Join the club',
      },
    ],
    title: 'Never miss a loaf',
    caption: 'The good bread is gone by nine. Yours is not.',
    story: 'Tell us once what you like, and we put it aside every morning. No line, and no empty shelf.',
    tease: 'Your loaf is waiting.',
    tags: 'breadclub bakery freshbread shoplocal',
  },
  {
    scenes: [
      {
        narration: 'Still eating breakfast over the sink?',
        kind: 'hook',
        headline: 'Breakfast over the sink?',
      },
      {
        narration: 'Choose what you like the night before.',
        kind: 'feature',
        headline: 'Order at night',
        detail: 'We bake while you sleep',
        icon: 'clock',
      },
      {
        narration: 'Every box is packed fresh from the oven.',
        kind: 'feature',
        headline: 'Packed warm',
        detail: 'Straight from the oven',
        icon: 'spark',
      },
      {
        narration: 'Order your first box tonight.',
        kind: 'cta',
        headline: 'Wake up to better',
        detail: 'Order tonight',
      },
    ],
    suits: /breakfast|deliver/i,
    title: 'Wake up to better',
    caption: 'Order at night. Wake up to something warm.',
    story: 'You choose before bed, and we bake before dawn. Mornings get a good deal easier that way.',
    tease: 'Breakfast, solved.',
    tags: 'breakfast bakery morning freshbaked',
  },
]

export const PROMO_BRIEF: AnswerKind = {
  name: 'promo brief',
  fits: asksFor('product', 'tagline', 'benefits', 'palette'),
  // The name is cut to 40 characters, and without a `- Name:` line it falls back to a fixed one.
  answer: ({ prompt, schema }) => ({
    product: (/^- Name: (.+)$/m.exec(prompt)?.[1] ?? 'Bread Club').slice(0, 40),
    tagline: 'Good bread, put aside for you every morning',
    audience: 'Neighbours who love good bread and come too late for it.',
    benefits: ['Your loaf is saved for you', 'You walk past the line', 'One order covers the week'],
    call_to_action: 'Join the club',
    mood: choiceOf(schema, 'mood', 'playful'),
    lane: choiceOf(schema, 'lane', 'food'),
    palette: choiceOf(schema, 'palette', 'ink_coral'),
  }),
}

export const PROMO_SCRIPT: AnswerKind = {
  name: 'promo script',
  // The two fields are not enough: the prompt must also hold "promo" in small letters.
  fits: question => asksFor('narration', 'title')(question) && question.prompt.includes('promo'),
  answer({ choose }) {
    const { scenes, ...copy } = choose(PROMOS)
    return { narration: scenes.map(({ narration }) => narration).join(' '), ...postWords(copy) }
  },
}

/** Starts each scene at the heard word where its sentence starts. */
export const PROMO_SCENES: AnswerKind = {
  name: 'promo scenes',
  fits: question => asksFor('scenes')(question) && question.prompt.includes('start_word'),
  answer({ prompt }) {
    const heard = wordsOf(Array.from(prompt.matchAll(NUMBERED_WORD), ([, , word]) => word).join(' '))
    const narratedWords = ({ scenes }: Promo) => wordsOf(scenes.map(({ narration }) => narration).join(' '))
    // Counts the narration's words that were heard, in whatever order and with repeats, so a few
    // misheard words need not hide the right promo.
    const known = (promo: Promo) => narratedWords(promo).filter(word => heard.includes(word)).length
    // A tie keeps the earlier promo, which is also what comes out when nothing was heard.
    const promo = PROMOS.reduce((best, other) => (known(other) > known(best) ? other : best))
    // Evens out a hearing that found more or fewer words than were written. The first promo has 38
    // words, with 8, 19, 27 and 33 before its later scenes; if 40 were heard, those scenes start
    // at 8, 20, 28 and 35.
    const stretch = heard.length / narratedWords(promo).length
    return {
      scenes: promo.scenes.map(({ narration: _, ...scene }, place) => ({
        ...scene,
        animation: ANIMATIONS[place % ANIMATIONS.length],
        start_word: Math.round(
          stretch * narratedWords({ ...promo, scenes: promo.scenes.slice(0, place) }).length,
        ),
      })),
    }
  },
}

/**
 * Puts the text in small letters and splits it at everything but letters, digits and apostrophes,
 * so that "line," and "Line" count as the same word. Text without words gives an empty list.
 */
function wordsOf(text: string): readonly string[] {
  return text.toLowerCase().match(/[\p{L}\p{N}']+/gu) ?? []
}
