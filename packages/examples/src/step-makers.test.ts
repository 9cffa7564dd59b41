/*
 * Swaps the voice step of a real Recipe for another and checks that the later steps follow its new
 * file, then swaps it back.
 */
import { expect, test } from 'vitest'
import { motionPromoRecipe } from './motion-promo/motion-promo-recipe.ts'
import { MAKERS, replaceStep } from './step-makers.ts'

const { steps } = motionPromoRecipe({ name: 'Ladle', about: 'A pot that stirs itself' })

test('the steps after a replaced one use what the new one writes', () => {
  // The note holds the old path inside a longer text, which must stay as it is, since only whole
  // values are renamed.
  const noted = steps.map(step =>
    step.id === 'render' ? { ...step, settings: { ...step.settings, note: 'from voice/voice.mp3' } } : step,
  )
  const voice = noted.find(({ id }) => id === 'voice')
  const kokoro = voice && MAKERS.get('voice:kokoro')?.(voice)
  if (!kokoro) throw new Error('There is no voice to replace.')
  const replaced = replaceStep(noted, kokoro)
  const readers = replaced.filter(({ reads }) => reads.includes('voice/voice.wav')).map(({ id }) => id)
  expect(readers).toEqual(['timings', 'music', 'render'])
  expect(replaced.find(({ id }) => id === 'render')?.settings).toMatchObject({
    inputs: { voice: 'voice/voice.wav', music: 'music/music.mp3' },
    note: 'from voice/voice.mp3',
  })
  // Putting the first voice step back must undo every renamed path.
  expect(replaceStep(replaced, voice)).toEqual(noted)
})
