import { bundledFreshTail } from '@vellora/examples/bundled-recipes.ts'
import { withFreshTail } from '@vellora/records/builds/fresh-tail.ts'
import { readFreshRecipe } from '@vellora/records/planning/compose/fresh-recipe.ts'
import type { SetUp } from '../set-up.ts'

const ABOUT = {
  en: { name: 'Three things', goal: 'Three short lines about our bakery, over warm colours.' },
  he: { name: 'שלושה דברים', goal: 'שלוש שורות קצרות על המאפייה שלנו, על צבעים חמים. בעברית.' },
}
const CARDS = [
  ['#3b1d0f', '#b4531a'],
  ['#12332c', '#1f7a63'],
  ['#2a1450', '#8a2f6b'],
]
const SECONDS = { full: 15, short: 3 }

/** A Recipe that starts from no Example, as the agent would compose it. HyperFrames draws it. */
export const setUp: SetUp = {
  languages: ['en', 'he'],
  pipeline({ language, short }) {
    const about = ABOUT[language]
    const seconds = short ? SECONDS.short : SECONDS.full
    const composed = readFreshRecipe({ steps: steps(about.goal), blueprint: blueprint(seconds) })
    if (!composed.ok) throw new Error(composed.problems.join(' '))
    const tail = bundledFreshTail(about)
    const numbers = { ...tail.numbers, MIN_SECONDS: seconds }
    return {
      example: 'kinetic',
      pipeline: about,
      recipe: withFreshTail(composed.value, { ...tail, numbers }),
    }
  },
}

function steps(goal: string) {
  const lines = { type: 'array', items: { type: 'string', minLength: 1 }, maxItems: CARDS.length }
  return [
    {
      id: 'lines',
      name: 'Lines',
      kind: 'ai',
      prompt: `Write three lines of at most six words each, one for each card of a short video. ${goal}`,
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
}

function blueprint(seconds: number) {
  const each = seconds / CARDS.length
  const cards = CARDS.map((colours, index) => ({ from: index * each, to: (index + 1) * each, colours }))
  return {
    blueprint: 1,
    size: [1080, 1920],
    fps: 30,
    length: seconds,
    parts: [
      { id: 'cards', kind: 'scene', draws: 'card', items: cards },
      { id: 'lines', kind: 'words', zone: 'middle', motion: 'rise', from: { step: 'lines' } },
      { id: 'music', kind: 'sound', role: 'music', from: { linked: 'music' }, loudness: -14 },
    ],
  }
}
