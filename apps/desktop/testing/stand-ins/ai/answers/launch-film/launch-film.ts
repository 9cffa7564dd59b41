/*
 * Answers the questions that come up in making a launch film, from the brief to the mending, with
 * ready copy and computed layouts. The plan and the page both run `layFilm` on JSON files in the
 * working folder, so the brief and the screens must be there first; the plan also needs the track,
 * and the page needs the plan. A page that is asked to fail carries the faulty pill hold, which
 * the fix swaps for the good one when the prompt complains of it.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { LAUNCH_FILM, LAUNCH_FILM_FILES } from '@vellora/records/launch-film/launch-film.ts'
import { barSeconds } from '@vellora/records/launch-film/sound/sound-numbers.ts'
import { PRODUCT_NAME } from '../../../product/product-words.ts'
import { type AnswerKind, asksFor } from '../answer-kind.ts'
import { postWords } from '../post-words.ts'
import { ENGLISH_FILM, HEBREW_FILM } from './film-copy.ts'
import { filmHtml, filmLook, PILL_HOLD } from './film-html.ts'
import { layFilm } from './film-layout.ts'

const FILMS = [ENGLISH_FILM, HEBREW_FILM]

const BRIEF: AnswerKind = {
  name: 'film brief',
  fits: asksFor('product', 'features', 'swapping'),
  answer({ choose }) {
    const { features, problem, swapping, slogan, ...copy } = choose(FILMS)
    return {
      product: PRODUCT_NAME,
      features: features.map(({ heading, shows }) => ({ heading, shows })),
      problem,
      swapping,
      slogan,
      url: 'loaflist.example',
      ...postWords(copy),
    }
  },
}

const TOUR: AnswerKind = {
  name: 'film tour',
  fits: question => asksFor('features')(question) && question.prompt.startsWith('Plan how a browser'),
  // These headings pair up with the brief's only if `choose` lands on the same film for both.
  answer: ({ choose }) => ({
    features: choose(FILMS).features.map(({ heading, actions }) => ({ heading, actions })),
  }),
}

const PLAN: AnswerKind = {
  name: 'film plan',
  fits: asksFor('bpm', 'bars', 'story'),
  answer({ cwd }) {
    const track = readMade(cwd, 'track')
    const { bars, sound, story } = layFilm({
      brief: readMade(cwd, 'brief'),
      screens: readMade(cwd, 'screens'),
      track,
    })
    return {
      bpm: track.bpm,
      bars,
      story: `const STORY = ${JSON.stringify(story)}`,
      shots: `const SCENES = ${JSON.stringify(sound.scenes)}`,
      sound,
      results: story.features.map(({ id, lands }) => ({ scene: id, lands })),
    }
  },
}

/** Asked to fail a Check, it takes the pills away before they can be read. */
const PAGE: AnswerKind = {
  name: 'film page',
  fits: asksFor('html', 'film', 'seconds'),
  answer({ cwd, prompt, failsCheck }) {
    const colours = /It is drawn in these colours: (.*)\.$/m.exec(prompt)?.[1]?.split(', ') ?? []
    const brief = readMade(cwd, 'brief')
    const plan = readMade(cwd, 'plan')
    // The track is not among this step's reads.
    const bars = { min: Math.ceil(LAUNCH_FILM.minSeconds / barSeconds(plan.bpm)), max: plan.bars }
    // `layFilm` uses only the least number of bars, so these times match the plan's only while the
    // minimum worked out here equals the one in the track.
    const { story, shots, lines } = layFilm({
      brief,
      screens: readMade(cwd, 'screens'),
      track: { bpm: plan.bpm, bars },
    })
    const html = filmHtml({
      brief,
      colours,
      copy: FILMS.find(({ title }) => title === brief.title) ?? ENGLISH_FILM,
      story,
      scripts: `${plan.story}\n${plan.shots}`,
      pillHold: failsCheck ? PILL_HOLD.faulty : PILL_HOLD.good,
    })
    return { html, film: { look: filmLook(colours), shots, lines }, seconds: story.seconds }
  },
}

const REVIEW: AnswerKind = {
  name: 'film review',
  fits: asksFor('verdict', 'fixes'),
  answer: () => ({ verdict: 'pass', fixes: [] }),
}

/** It mends only what it is told of. */
const FIX: AnswerKind = {
  name: 'film fix',
  fits: asksFor('edits', 'html'),
  // The text to find is the same constant that the page answer puts in, so both follow when it
  // changes.
  answer: ({ prompt }) => ({
    edits: /The pill \S+ is readable for only/.test(prompt)
      ? [{ find: PILL_HOLD.faulty, replace: PILL_HOLD.good }]
      : [],
  }),
}

export const LAUNCH_FILM_KINDS = [BRIEF, TOUR, PLAN, PAGE, REVIEW, FIX]

/**
 * The parsed JSON goes to the callers untyped and unchecked. A file that is missing or is not JSON
 * throws.
 */
function readMade(postFolder: string, file: keyof typeof LAUNCH_FILM_FILES) {
  return JSON.parse(readFileSync(join(postFolder, LAUNCH_FILM_FILES[file]), 'utf8'))
}
