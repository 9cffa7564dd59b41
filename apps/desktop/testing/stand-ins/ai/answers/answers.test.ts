/*
 * Checks that the scripted AI answers hold up against the code that asks for them. Recipes and
 * prompt builders supply the questions, `kindFor` picks who answers, and one question is put
 * several times with a shared memory of used pieces, so that variety, the failed Check and the
 * Hebrew texts are covered too. The answers then go through the schema check, the beat sheet
 * reader or the filing planner.
 */
import { kineticRecipe } from '@vellora/examples/kinetic/kinetic-recipe.ts'
import { KINETIC_PALETTES } from '@vellora/examples/kinetic/kinetic-sheet-prompt.ts'
import { quotePictureRecipe } from '@vellora/examples/quote-picture/quote-picture-recipe.ts'
import { storyRecipe } from '@vellora/examples/story/story-recipe.ts'
import { swipePicturesRecipe } from '@vellora/examples/swipe-pictures/swipe-pictures-recipe.ts'
import { freshTextPrompt, uploadedTextSchema } from '@vellora/examples/uploaded/words-prompts.ts'
import { pictureLookSchema } from '@vellora/records/checks/picture-look.ts'
import { readKineticSheet } from '@vellora/records/compositions/kinetic/kinetic-sheet.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { libraryFilingPrompt, planFiling } from '@vellora/records/library/filing-plan.ts'
import { redoRouteSchema } from '@vellora/records/making/redo/redo-route.ts'
import { coverPickSchema } from '@vellora/records/posts/cover/cover-pick.ts'
import { checkAgainstSchema, type StepSchema } from '@vellora/records/recipes/answer-schema.ts'
import type { Recipe } from '@vellora/records/recipes/recipe.ts'
import { expect, test } from 'vitest'
import { choosePiece } from '../choose-piece.ts'
import { kindFor } from './kinds.ts'

type Asked = { readonly prompt: string; readonly schema?: StepSchema }

const KINETIC = firstStepOf(kineticRecipe(() => '{}'))
/**
 * Three is one less than the lines of a script, so the `fresh lines` row also proves that filling
 * respects `maxItems`.
 */
const LINES = { type: 'array', items: { type: 'string' }, maxItems: 3 }
const POINTS = { picture: new Map([['1', 'Sharp']]), script: new Map([['2', 'True']]), narration: [] }

function firstStepOf({ steps: [step] }: Recipe): Asked {
  return { prompt: step?.prompt ?? '', schema: fieldsOf(step?.settings.schema) }
}

/** The answers to one question that is asked again and again. */
function answersTo({ prompt, schema }: Asked, times: number) {
  const question = { prompt, schema, system: undefined }
  const kind = kindFor(question)
  // Outlives the single calls: a chosen title is added here and the next choice sees it, which
  // lets the pieces take turns. Two pieces with the same title would count as one.
  const used: string[] = []
  // The second answer is told to fail its Check, so a run of one, as in the filing test, holds no
  // failing answer.
  const answers = Array.from({ length: times }, (_, at) =>
    kind.answer({
      ...question,
      cwd: import.meta.dirname,
      failsCheck: at === 1,
      choose(pieces) {
        const piece = choosePiece(pieces, { prompt, used })
        used.push(piece.title)
        return piece
      },
    }),
  )
  // The round trip through JSON drops undefined fields, so the checks see what is left once an
  // answer has travelled as text.
  return { kind: kind.name, answers: answers.map((answer): unknown => JSON.parse(JSON.stringify(answer))) }
}

// The number is how many different answers eight askings must give: 6 for `kinetic`, which has six
// English reels, and 3 for `fresh lines`, which has three English scripts.
test.each<[string, Asked, number]>([
  ['quote picture', firstStepOf(quotePictureRecipe()), 5],
  ['story', firstStepOf(storyRecipe()), 5],
  ['swipe pictures', firstStepOf(swipePicturesRecipe({ pictures: 10 })), 3],
  ['kinetic', KINETIC, 6],
  [
    'fresh lines',
    { prompt: 'Write three lines.', schema: { type: 'object', properties: { lines: LINES } } },
    3,
  ],
  [
    'video words',
    { prompt: freshTextPrompt({ about: { name: 'Loaves' } }), schema: uploadedTextSchema() },
    3,
  ],
  ['look', { prompt: '', schema: pictureLookSchema(POINTS) }, 2],
  ['cover pick', { prompt: '', schema: coverPickSchema(8) }, 1],
  ['redo route', { prompt: '', schema: redoRouteSchema([]) }, 1],
])('every answer for %s fits its schema, and they take turns', (name, asked, different) => {
  const english = answersTo(asked, 8)
  // The Hebrew answers are held to the same schema, but their variety is not counted.
  const hebrew = answersTo({ ...asked, prompt: `${asked.prompt}\n\nWrite in Hebrew.` }, 3)
  expect(english.kind).toBe(name)
  expect(new Set(english.answers.map(answer => JSON.stringify(answer))).size).toBe(different)
  expect(
    [...english.answers, ...hebrew.answers].flatMap(answer => checkAgainstSchema(answer, asked.schema ?? {})),
  ).toEqual([])
})

// `Light` and `hot` in the first goal match the `suits` of the reel that opens with "Too hot". The
// Hebrew goal must give a line that starts with a Hebrew letter.
test.each([
  ['Light loaves for hot days.', /^Too hot to cook/],
  ['לחם טוב', /^[\u05D0-\u05EA]/],
])('every beat sheet for "%s" can be drawn, and the first suits the Pipeline', (goal, line) => {
  const { answers } = answersTo(
    firstStepOf(kineticRecipe(() => '{}', { about: { name: 'Loaves', goal } })),
    6,
  )
  // Comparing the refused sheets with an empty list makes a failure print the sheets themselves.
  expect(answers.filter(sheet => !readKineticSheet(sheet, Object.keys(KINETIC_PALETTES)).ok)).toEqual([])
  expect(fieldsOf(answers[0]).line).toMatch(line)
})

test('dropped files go to the Folder that they name or that holds their type, else to a new one', () => {
  const folders = ['Brand', 'Music', 'Spring'].map(name => ({
    id: name,
    pageId: 'p',
    name,
    isBrand: name === 'Brand',
  }))
  // One file for each outcome: the first has a Folder's name in its own, the second matches none
  // but is audio, and the third fits no Folder, so it needs a new one.
  const files = [
    { name: 'spring_window.jpg', type: 'image', size: 1 },
    { name: 'Closing time.wav', type: 'audio', size: 1 },
    { name: 'IMG_0042.mov', type: 'video', size: 1 },
  ] as const
  const [reply] = answersTo({ prompt: libraryFilingPrompt({ folders, assets: [] }, files) }, 1).answers
  expect(planFiling(folders, files, String(reply))?.placements).toMatchObject([
    { folder: { id: 'Spring' } },
    { folder: { id: 'Music' }, description: 'A track called "Closing time".' },
    { folder: { newPath: ['Clips'] }, description: '' },
  ])
})
