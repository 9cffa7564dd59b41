/*
 * Makes real Posts and holds what comes out against the CONTROLS table, whose rows are controls
 * and whose columns are the kinds in MADE_FROM. The first test runs the whole way for each kind
 * except the launch film: set-up, making, a look at the files, then a second making after a note.
 * The later tests make no Post; they compare what the builder and the chart offer with the cells
 * that are not 'not offered'. All of them take their material from exampleOf, which keeps one
 * promise for each kind, so they can run in any order.
 */
import { readFile } from 'node:fs/promises'
import { basename } from 'node:path'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { cappedToolsOf } from '@vellora/records/costs/paid-steps.ts'
import { showsGivenVideo } from '@vellora/records/footage/given-video.ts'
import { EXAMPLE_BLUEPRINTS } from '@vellora/records/pipelines/recipe/example-blueprints.ts'
import { LIKENESSES } from '@vellora/records/planning/card-look.ts'
import { partChoices } from '@vellora/records/planning/compose/part-choices.ts'
import { DEFAULT_PIPELINE_FORMAT, FORMAT_PLATFORMS } from '@vellora/records/posts/pipeline-format.ts'
import { writesQuotes } from '@vellora/records/recipes/writes-quotes.ts'
import { drawsInOwnColours } from '@vellora/records/steps/own-colours.ts'
import { expect, test } from 'vitest'
import { drawnKindOf } from '../../src/renderer/builder/look/text-style-edit.ts'
import { publishingChoices } from '../../src/renderer/logic/pipelines/pipeline-settings.ts'
import { setUpOf } from './all-set-ups.ts'
import { CONTROLS, MADE_FROM, type MadeFrom, QUESTIONS, SET_UPS, withoutEffect } from './controls.ts'
import { lostWhenRemade } from './made-again.ts'
import type { ExamplePipeline } from './set-up.ts'
import { makeShaped, type ShapedPost } from './shaped-post.ts'
import { openStudio } from './studio.ts'

/** Many times what a making takes on a quiet machine. */
const RENDER_MS = 900_000

/**
 * Holds promises, not results, so tests that ask for the same kind at once wait for a single
 * set-up. A set-up that failed stays here too, and fails each test that asks for it.
 */
const examples: Partial<Record<MadeFrom, Promise<ExamplePipeline>>> = {}

/**
 * The first two bytes of a JPEG are FF D8.
 */
const isJpeg = (bytes: Buffer) => bytes.readUInt16BE(0) === 0xffd8
/**
 * An MP4 opens with the four-byte size of its first box, so the name of that box stands in bytes 4
 * to 7.
 */
const isMp4 = (bytes: Buffer) => bytes.toString('latin1', 4, 8) === 'ftyp'

// The launch film is made in a test of its own. A making waits for one program after another, so several go on at once.
test.concurrent.for(MADE_FROM.filter(from => from !== 'launch_film'))(
  'a %s Post shows what the controls were set to, passes its Checks at the first try and waits for approval',
  { timeout: RENDER_MS },
  async (from, { onTestFinished }) => {
    const studio = await openStudio()
    // Registered before the making, so the studio also ends when an expectation below fails. It
    // comes from the test's own context because concurrent tests can't share the global hook.
    onTestFinished(studio.end)
    const example = await exampleOf(from)
    const { made, shaped } = await makeShaped(studio, example)
    const { postId, files, troubles } = made

    // Compared as a pair, so that a failure prints the troubles next to the state.
    expect([studio.post(postId)?.state, troubles]).toEqual(['needs_approval', []])
    expect(files.has('video.mp4') || files.has('picture-1.jpg')).toBe(true)
    for (const [file, path] of files)
      expect(await readFile(path), file).toSatisfy(file.endsWith('.mp4') ? isMp4 : isJpeg)
    // Equal lists mean equal order and length: a step that was skipped, or that started twice,
    // fails here.
    const started = studio.events.filter(({ phase }) => phase === 'started').map(({ step }) => step.id)
    expect(started).toEqual(example.recipe.steps.map(({ id }) => id))
    // This moves the Post out of 'needs_approval' and makes part of it again, so it has to come
    // after the checks of the state and of the started steps.
    expect(await lostWhenRemade(studio, postId, shaped.asked)).toEqual([])
    expect(await withoutEffect(from, shaped)).toEqual([])
    expect(filesWithoutPath(example, shaped)).toEqual([])
  },
)

test('the builder offers the controls that a Recipe can keep to', async () => {
  for (const from of MADE_FROM.filter(name => name !== 'launch_film')) {
    const { recipe } = await exampleOf(from)
    // The order of these rows counts: below, 0 is colours, 1 is quote memory and 2 is the font.
    const isOffered = [CONTROLS.look.colours, CONTROLS.rules.quoteMemory, CONTROLS.text.font].map(
      row => row[from] !== 'not offered',
    )
    const { steps } = recipe
    // A proposed Pipeline offers the look of a liked video as far.
    const { colours = false, letters = false } = (from !== 'fresh' && LIKENESSES[from]) || {}
    // For 'fresh', and for a kind without an entry in LIKENESSES, both are false, so the table has
    // to say 'not offered' for colours and font.
    expect([colours, letters], from).toEqual([isOffered[0], isOffered[2]])
    // The one comparison that is turned round: themes are not offered exactly where the steps show
    // a given video.
    expect(showsGivenVideo(steps), from).toBe(CONTROLS.rules.themes[from] === 'not offered')
    expect(cappedToolsOf(steps).length > 0, from).toBe(CONTROLS.settings.creditCaps[from] !== 'not offered')
    expect([drawsInOwnColours(steps), writesQuotes(steps), drawnKindOf(steps) !== undefined], from).toEqual(
      isOffered,
    )
  }
})

test('the builder offers the publishing choices that a Format has', async () => {
  for (const from of MADE_FROM) {
    const { pipeline } = await exampleOf(from)
    const { format = DEFAULT_PIPELINE_FORMAT } = pipeline
    // The rows keep the order of the table, and the lists are compared in order, so moving a row
    // in CONTROLS.platforms can break this test.
    const rows = Object.entries(CONTROLS.platforms).filter(([, row]) => row[from] !== 'not offered')
    const offered = publishingChoices({ format, platforms: FORMAT_PLATFORMS[format] })
    expect(offered, from).toEqual(rows.map(([row]) => row))
  }
})

test('the chart asks what a Recipe can keep to', async () => {
  for (const from of MADE_FROM) {
    const { recipe, example } = await exampleOf(from)
    const blueprint = recipe.blueprint ?? EXAMPLE_BLUEPRINTS[example]
    // A part without a choice adds nothing to the list. Sets are compared below because several
    // parts may ask the same question, and their order is of no matter.
    const asked = blueprint.parts.flatMap(({ id }) => partChoices(blueprint, id, recipe)?.question ?? [])
    const rows = Object.entries(CONTROLS.chart).filter(([, row]) => row[from] !== 'not offered')
    expect(new Set(asked), from).toEqual(new Set(rows.map(([row]) => ownValue(QUESTIONS, row))))
  }
})

/** What an AI step reads and is told only the name of: Claude can't look for it. */
function filesWithoutPath({ recipe }: ExamplePipeline, { asked }: ShapedPost): readonly string[] {
  const writers = recipe.steps.filter(({ kind }) => kind === 'ai')
  // Pairs the AI steps with what was asked by their place, so both lists must be in the same
  // order. For a read of "shots/list.json", a prompt that says just "list.json" is reported; one
  // with the full path, or with no mention at all, is not.
  return writers.flatMap(({ reads }, place) => {
    const prompt = asked[place]?.prompt ?? ''
    return reads.filter(path => prompt.includes(basename(path)) && !prompt.includes(path))
  })
}

/** Made once for all tests: some of their material takes long. */
function exampleOf(from: MadeFrom): Promise<ExamplePipeline> {
  // The promise is stored before anything is awaited, which is what keeps a second caller from
  // starting the same set-up.
  examples[from] ??= setUpOf(SET_UPS[from]).then(async ({ pipeline }) => {
    const example = await pipeline({ language: 'en', short: true })
    // Here, a launch film is only looked at.
    await example.product?.stop()
    return example
  })
  return examples[from]
}
