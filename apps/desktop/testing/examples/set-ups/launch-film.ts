import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { bundledExampleRecipes } from '@vellora/examples/bundled-recipes.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import { LAUNCH_FILM_STEPS } from '@vellora/records/launch-film/launch-film.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { argv } from '../../../src/programs/argv.ts'
import { pulseSource } from '../../../src/steps/music/made-sounds.ts'
import { startProduct } from '../../stand-ins/product/product.ts'
import type { SetUp } from '../set-up.ts'

const ABOUT = {
  en: { name: 'Loaflist launch', goal: 'Show Loaflist, our order book for small bakeries, at work.' },
  he: { name: 'ההשקה של Loaflist', goal: 'להראות את ספר ההזמנות שלנו למאפיות קטנות. בעברית.' },
}
const TRACK = { bpm: 120, seconds: 90 }
const LICENCE = 'Made for this Example from sine waves, and free to use.\n'

/** A launch film lasts a minute at least, so the short one has few frames instead: one a second. */
export const setUp: SetUp = {
  languages: ['en', 'he'],
  shortHasFewFrames: true,
  async pipeline({ language, short }) {
    const recipe = bundledExampleRecipes('launch_film', ABOUT[language])
    const music = [
      { name: 'Morning batch.mp3', type: 'audio', bytes: await track() },
      { name: 'Morning batch licence.txt', type: 'document', bytes: Buffer.from(LICENCE) },
    ] as const
    const product = await startProduct(language)
    const changed = ({ id, settings }: Step) => ({
      ...settings,
      ...(id === LAUNCH_FILM_STEPS.screens && { address: product.address }),
      ...(short && id === LAUNCH_FILM_STEPS.sound && { video: { ...fieldsOf(settings.video), fps: 1 } }),
      ...(short && id === LAUNCH_FILM_STEPS.checks && { rules: { ...fieldsOf(settings.rules), fps: 1 } }),
    })
    return {
      example: 'launch_film',
      pipeline: { ...ABOUT[language], format: 'film' },
      recipe: { ...recipe, steps: recipe.steps.map(step => ({ ...step, settings: changed(step) })) },
      library: { Music: music },
      product,
    }
  },
}

async function track(): Promise<Buffer> {
  const args = argv`-v error -f lavfi -i ${pulseSource(TRACK.bpm, TRACK.seconds)} -af volume=0.7 -f mp3 -`
  return (await promisify(execFile)('ffmpeg', args, { encoding: 'buffer', maxBuffer: 2 ** 24 })).stdout
}
