import { expect, test } from 'vitest'
import { CHANGES } from '../../actions/action-list-changes.ts'
import { AGENT_CHANGES } from './agent-change-inputs.ts'
import { changeAgentAnswer, readChangeAsked, readChangeShown } from './agent-changes.ts'

test('each change of the Action list has its inputs and an area that takes it', () => {
  expect(Object.keys(AGENT_CHANGES).toSorted()).toEqual(CHANGES.map(({ name }) => name).toSorted())
  const unread = Object.keys(AGENT_CHANGES).filter(name => readChangeAsked(name, {}) === undefined)
  expect(unread).toEqual([])
  expect(readChangeAsked('constructor', {})).toBeUndefined()
})

test('a card of one area is read and answered by that area', () => {
  const move = {
    kind: 'change',
    id: 'card',
    action: 'move_asset',
    pageId: 'page',
    count: 2,
    noun: 'files',
    to: { id: 'f', name: 'Cats' },
  }
  const card = readChangeShown(move)
  expect(card).toEqual(move)
  expect(card && changeAgentAnswer(card, { outcome: 'left', done: 0 })).toContain('nothing was moved')
  expect(readChangeShown({ ...move, action: 'delete_asset' })).toBeUndefined()
  expect(readChangeShown({ ...move, id: '../card' })).toBeUndefined()
})
