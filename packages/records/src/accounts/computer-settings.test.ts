/*
 * Contrasts the lenient reading of stored settings with the strict check of a change, where one
 * wrong setting refuses the whole change.
 */
import { expect, test } from 'vitest'
import {
  checkComputerSettingsChange,
  DEFAULT_COMPUTER_SETTINGS,
  readComputerSettings,
} from './computer-settings.ts'

test('each stored setting that is not right falls back by itself', () => {
  expect(readComputerSettings({ look: 'dark', language: 'fr', startWithWindows: 'no' })).toEqual({
    ...DEFAULT_COMPUTER_SETTINGS,
    look: 'dark',
  })
})

// `undefined` stands for a refusal. The unknown `colour` is dropped beside a valid setting, but
// alone it amounts to no change.
test.each([
  [{ startWithWindows: false, colour: 'red' }, { startWithWindows: false }],
  [{ startWithWindows: false, language: 'fr' }, undefined],
  [{ look: null }, undefined],
  [{ colour: 'red' }, undefined],
  [[], undefined],
])('the change %j is taken as %j', (typed, change) => {
  const checked = checkComputerSettingsChange(typed)
  expect(checked.ok ? checked.value : undefined).toEqual(change)
})
