import { expect, test } from 'vitest'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { mediaFolder } from '../../runner/fixtures/test-media.ts'
import { filmStep, scriptedAi } from '../launch-film/fixtures/test-film.ts'
import { launchFilmPlanStep } from './launch-film-plan-step.ts'

const TRACK = { track: 'Crust.mp3', heardBpm: 120, bpm: 120, barSeconds: 2, bars: { min: 30, max: 40 } }

test.each([
  ["a plan off the track's tempo is tried again", {}, 'use exactly 120.', 1],
  ['a track that the step does not read stops it', { track: 'other.json' }, 'needs track in its settings', 0],
  [
    'a file that is no track stops it',
    { track: 'brief/brief.json' },
    'is not one the Plan can be made from',
    0,
  ],
])('%s', async (_, settings, sentence, answers) => {
  const post = await mediaFolder()
  await post.write('track/track.json', TRACK)
  await post.write('brief/brief.json', {})
  const { ai, asked } = scriptedAi({ bpm: 120.1, bars: 32 })

  const error = await post.run(launchFilmPlanStep({ ai }), filmStep('plan', settings)).catch(thrown => thrown)

  expect(error.message).toContain(sentence)
  expect([asked.length, error instanceof PermanentStepFailure]).toEqual([answers, answers === 0])
})
