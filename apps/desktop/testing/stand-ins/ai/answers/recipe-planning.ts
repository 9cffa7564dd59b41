/*
 * Answers the planning questions whose reply is text: whether a request fits an Example, how to
 * adapt one, a fresh recipe, and what steps need. Each kind knows its question by the opening mark
 * that the system prompt demands, and puts its JSON between that mark and the closing one. The
 * first three read the Member's request through `requestIn`, and the fit test and the fresh recipe
 * let patterns in it steer the answer.
 */
import { ADAPT_CLOSE, ADAPT_OPEN } from '@vellora/records/planning/compose/adapt-answer.ts'
import { RECIPE_CLOSE, RECIPE_OPEN } from '@vellora/records/planning/compose/fresh-recipe-prompt.ts'
import { FIT_CLOSE, FIT_OPEN } from '@vellora/records/planning/fit/fit-answer.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import type { AnswerKind } from './answer-kind.ts'

/** The words of a request that point to an Example; the first that fits wins. With none it is built fresh. */
const EXAMPLE_SIGNS: readonly (readonly [ExampleId, RegExp])[] = [
  ['kinetic', /kinetic|typography|slogan|טיפוגרפי|סיסמ/i],
  ['lyric_motion', /lyric|מילות השיר/i],
  ['launch_film', /launch|השקה/i],
  ['talking', /talk(?:s|ing)? to (?:the )?camera|למצלמה/i],
  ['swipe_pictures', /swipe|carousel|קרוסל/i],
  ['quote_picture', /quote|ציטוט/i],
  ['storybook', /narrat|bedtime|קריי/i],
  ['motion_promo', /promo|פרסומת/i],
  ['footage_line', /footage|צילומי/i],
  ['story', /\bstor(?:y|ies)\b|סטורי/i],
]
/** Asks for what no Example makes, even when the request's own Format would point to one. */
const LIKE_NONE = /like no example/i
/** Asks for an Example with a difference, so that it is adapted. */
const TWIST = /\bbut\b|אבל/i
const CARDS = [
  ['#3b1d0f', '#b4531a'],
  ['#12332c', '#1f7a63'],
  ['#2a1450', '#8a2f6b'],
]
const CARD_SECONDS = 3
const NEED_WORDS: Readonly<Record<string, string>> = {
  voice: 'A warm, unhurried voice',
  pictures: 'Painted scenes in morning light',
  music_and_sound: 'A soft bed of strings under the voice',
}

export const FIT_TEST: AnswerKind = {
  name: 'fit test',
  fits: repliesIn(FIT_OPEN),
  answer({ prompt }) {
    const request = requestIn(prompt)
    const signs = LIKE_NONE.test(request) ? [] : EXAMPLE_SIGNS
    // The order of the signs settles a request that fits several: "a bedtime story" gives
    // `storybook` before `story`. With no sign, `examples` below stays empty, twist or not.
    const [example] = signs.find(([, sign]) => sign.test(request)) ?? []
    const changes = TWIST.test(request) ? [{ change: 'style', what: 'the writing brief' }] : []
    const answer = {
      refused: [],
      parts: [
        { kind: 'scene', what: 'cards of colour', from: 'vellora', point: false },
        { kind: 'words', what: 'a few short lines', from: 'vellora', point: true },
      ],
      namesKind: true,
      examples: example ? [{ example, for: 'yes', notFor: 'no', files: 'yes', changes }] : [],
    }
    return FIT_OPEN + JSON.stringify(answer) + FIT_CLOSE
  },
}

/** Adds the request to the brief of the Example's first AI step. */
export const ADAPTED_EXAMPLE: AnswerKind = {
  name: 'adapted example',
  fits: repliesIn(ADAPT_OPEN),
  answer({ prompt, system = '' }) {
    // Looks for a line of the system prompt that starts with the steps as JSON. Without one there
    // are no steps, and so no edit.
    const { steps }: { steps: Step[] } = JSON.parse(/^\{"steps":.*$/m.exec(system)?.[0] ?? '{"steps":[]}')
    const edit = steps
      .filter(({ kind }) => kind === 'ai')
      .slice(0, 1)
      .map(step => ({
        id: step.id,
        fields: { prompt: `${step.prompt}\n\nThe Member asked for: ${requestIn(prompt)}` },
      }))
    return ADAPT_OPEN + JSON.stringify({ drop: [], swap: [], add: [], edit }) + ADAPT_CLOSE
  },
}

/**
 * Three lines on three cards, over music; as long as the request says ("a 3-second…"). Pictures are a card and a line
 * each, as many as it says ("2 pictures").
 */
export const FRESH_RECIPE: AnswerKind = {
  name: 'fresh recipe',
  fits: repliesIn(RECIPE_OPEN),
  answer({ prompt }) {
    const [, change = ''] = /asks for a change: (.*)$/m.exec(prompt) ?? []
    const [, format = ''] = /^(Each Post is .*)$/m.exec(prompt) ?? []
    const size = /"size": \[(\d+), (\d+)\]/.exec(format)?.slice(1).map(Number) ?? [1080, 1920]
    const isPictures = format.includes('"pages"')
    // A format of one page settles the count; otherwise the request's number does, or 1. `slice`
    // below caps it at the three cards, so "5 pictures" gives 3.
    const asked = format.includes('"pages": 1')
      ? 1
      : (/(\d+) (?:pictures|תמונות)/.exec(requestIn(prompt))?.[1] ?? 1)
    const cards = isPictures ? CARDS.slice(0, Number(asked)) : CARDS
    const lines = { type: 'array', items: { type: 'string', minLength: 1 }, maxItems: cards.length }
    const steps = [
      {
        id: 'lines',
        name: 'Words',
        kind: 'ai',
        prompt: `Write ${cards.length} lines of at most six words each, one for each card of a Post. ${requestIn(prompt)}`,
        settings: { schema: { type: 'object', properties: { lines }, required: ['lines'] } },
        reads: [],
        writes: 'lines/lines.json',
      },
      {
        id: 'draw',
        name: 'Drawing',
        kind: 'built_in',
        settings: { action: 'general_drawing' },
        reads: ['lines/lines.json'],
        writes: 'draw/post.mp4',
      },
    ]
    // The change stands before the request in the searched text, so its length wins: "6-second"
    // there beats "12-second" in the request. With neither, it is 3 × 3 = 9 seconds.
    const seconds = Number(
      /(\d+)[- ](?:second|שניות)/.exec(`${change} ${requestIn(prompt)}`)?.[1] ?? CARDS.length * CARD_SECONDS,
    )
    // Pages count from 1. In a video each card ends where the next begins: 6 seconds over three
    // cards give 0 to 2, 2 to 4 and 4 to 6.
    const items = cards.map((colours, at) =>
      isPictures
        ? { from: { page: at + 1 }, colours }
        : { from: (at * seconds) / cards.length, to: ((at + 1) * seconds) / cards.length, colours },
    )
    // The words point to the AI step above by its id, `lines`, so the two must be renamed
    // together.
    const shown = [
      { id: 'cards', kind: 'scene', draws: 'card', items },
      { id: 'lines', kind: 'words', zone: 'middle', motion: 'rise', from: { step: 'lines' } },
    ]
    const music = { id: 'music', kind: 'sound', role: 'music', from: { linked: 'music' }, loudness: -14 }
    // Pictures have a page count and no music; a video has frames and seconds, and the music
    // follows the shown parts.
    const blueprint = {
      blueprint: 1,
      size,
      ...(isPictures
        ? { length: { pages: cards.length }, parts: shown }
        : { fps: 30, length: seconds, parts: [...shown, music] }),
    }
    return RECIPE_OPEN + JSON.stringify({ steps, blueprint }) + RECIPE_CLOSE
  },
}

export const STEP_NEEDS: AnswerKind = {
  name: 'step needs',
  fits: repliesIn('<vellora-needs>'),
  answer({ prompt }) {
    const hebrew = /\p{Script=Hebrew}|Hebrew/u.test(prompt)
    const asked = /Steps you write needs for: (.*)\.$/m.exec(prompt)?.[1]?.split(', ') ?? []
    // A step that is not in `NEED_WORDS` has undefined words, and `JSON.stringify` then leaves
    // that key out.
    const needs = asked.map(step => ({ step, words: NEED_WORDS[step], hebrew }))
    return `<vellora-needs>${JSON.stringify(needs)}</vellora-needs>`
  },
}

/**
 * A question with a schema never fits, and neither does one without a system prompt. The mark must
 * come right after "nothing else: ", so a mention of it elsewhere does not count.
 */
function repliesIn(block: string): AnswerKind['fits'] {
  return ({ schema, system }) => !schema && (system?.includes(`nothing else: ${block}`) ?? false)
}

function requestIn(prompt: string): string {
  // The dot stops at a line break, so just the first line after the heading is read. Without the
  // heading the request is empty.
  return /What the Member asked for:\n(.*)/.exec(prompt)?.[1] ?? ''
}
