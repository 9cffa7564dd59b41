import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { HYPERFRAMES_PRESET_PACKS, LAUNCH_FILM_PRESET_PACKS } from './preset-packs.ts'

const presets = new URL('../../../apps/desktop/resources/presets/', import.meta.url)

test('every file that the AI is sent to is there', () => {
  const missing = [...HYPERFRAMES_PRESET_PACKS, ...LAUNCH_FILM_PRESET_PACKS].flatMap(pack =>
    [pack.index, ...pack.presets.flatMap(({ read }) => read.map(({ path }) => path))].filter(
      path => !existsSync(new URL(`${pack.id}/${path}`, presets)),
    ),
  )
  expect(missing).toEqual([])
})
