import { expect, test } from 'vitest'
import { DEFAULT_COMPUTER_SETTINGS } from '../../accounts/computer-settings.ts'
import {
  type ComputerSettingsAsked,
  computerChangeAgentAnswer,
  computerChangeLine,
  lineBack,
  lineStillAsLeft,
  prepareComputerSettings,
  readComputerAsked,
  readComputerPutBack,
  readComputerShown,
} from './agent-computer.ts'

const SETTING = {
  folder: 'C:\\Clips',
  pageId: 'page',
  pageName: 'Bakery',
  pipelineId: 'old',
  pipelineName: 'Old clips',
}
const CHOICE = { pageId: 'page', pageName: 'Bakery', pipelineId: 'new', pipelineName: 'New clips' }
const CLIPS = { setting: SETTING, choices: [CHOICE] }

function cardFor(change: ComputerSettingsAsked['change'], clips?: string | null) {
  const asked = { action: 'change_computer_settings', change, ...(clips !== undefined && { clips }) } as const
  const prepared = prepareComputerSettings(asked, DEFAULT_COMPUTER_SETTINGS, CLIPS, 'page')
  if (!prepared.ok) throw new Error(prepared.agent)
  const card = readComputerShown(JSON.parse(JSON.stringify({ id: 'card', ...prepared.card })))
  if (!card) throw new Error('The card does not read back.')
  return { card, steps: prepared.steps }
}

test.each([
  ['set_making_here', { making_here: true }, true],
  ['set_making_here', { making_here: true, look: 'dark' }, false],
  ['change_computer_settings', { making_here: true }, false],
  ['change_computer_settings', { constructor: 'dark' }, false],
  ['change_computer_settings', { look: 'dark', language: 'fr' }, false],
  ['change_computer_settings', {}, false],
  ['change_computer_settings', { clip_pipeline: '  ' }, false],
  ['change_computer_settings', { clip_pipeline: null }, true],
  ['change_computer_settings', { library_layout: 'list', clip_pipeline: ' p1 ' }, true],
])('%s with %j is taken: %s', (name, computer, isTaken) => {
  expect(readComputerAsked(name, { computer })?.ok).toBe(isTaken)
})

test('a card has a line for each setting that changes, the language last', () => {
  const { card } = cardFor({ language: 'he', look: 'system', libraryLayout: 'list' }, 'new')
  expect(card.lines.map(({ setting }) => setting)).toEqual(['libraryLayout', 'clips', 'language'])
  expect(card.lines.map(lineBack)).toEqual([
    { kind: 'settings', change: { libraryLayout: 'grid' } },
    { kind: 'clips', clips: { folder: 'C:\\Clips', pageId: 'page', pipelineId: 'old' } },
    { kind: 'settings', change: { language: 'en' } },
  ])
})

test('Undo leaves a setting that was changed again', () => {
  const [look, clips] = cardFor({ look: 'dark' }, 'new').card.lines
  if (!look || !clips) throw new Error('Lines are missing.')
  expect([lineStillAsLeft(look, 'dark'), lineStillAsLeft(look, 'light')]).toEqual([true, false])
  const now = { ...CHOICE, folder: SETTING.folder, pageName: 'Renamed' }
  expect([lineStillAsLeft(clips, now), lineStillAsLeft(clips, SETTING)]).toEqual([true, false])
  expect(lineStillAsLeft(clips, null)).toBe(false)
})

test("a put-back has to be the card's own, line by line", () => {
  const { card, steps } = cardFor({ look: 'dark', libraryLayout: 'list' })
  const read = (given: readonly unknown[], done = 2) =>
    readComputerPutBack({ action: card.action, pageId: card.pageId, steps: given }, card, done)?.steps.length
  expect(read(steps)).toBe(2)
  expect(read(steps, 1)).toBeUndefined()
  expect(read(steps.toReversed())).toBeUndefined()
})

test.each([
  ['two lines of a setting', ['look', 'look']],
  ['a making line among settings', ['look', 'making']],
])('a stored card with %s is dropped', (_, settings) => {
  const more = { pageId: 'page', pageName: 'Bakery' }
  const lines = settings.map(setting =>
    setting === 'making'
      ? { setting, from: true, to: false, ...more }
      : { setting, from: 'light', to: 'dark' },
  )
  const card = { id: 'card', action: 'change_computer_settings', pageId: 'page', lines }
  expect(readComputerShown(card)).toBeUndefined()
  expect(readComputerShown({ ...card, lines: lines.slice(0, 1) })).toBeDefined()
})

test('what the agent hears counts the lines that were done', () => {
  const { card } = cardFor({ look: 'dark', libraryLayout: 'list', language: 'he' })
  const restart = 'write only a few words'
  expect(computerChangeAgentAnswer(card, { outcome: 'done', done: 3 })).toContain(restart)
  const failed = computerChangeAgentAnswer(card, { outcome: 'failed', done: 2, problem: 'No room.' })
  expect(failed).toContain(
    'changed 2 of 3 of the settings and then could not change this Computer: ⟦No room.⟧.',
  )
  expect(failed).not.toContain(restart)
  expect(computerChangeLine(card, 'undone', 2, '10:05')).toBe(
    "changed the look from matching the system to dark and changed the Library's layout from grid to list. The Member put them back with Undo at 10:05, so nothing of it stands.",
  )
})
