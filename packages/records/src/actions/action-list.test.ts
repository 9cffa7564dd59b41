import { describe, expect, test } from 'vitest'
import type { MemberAccess } from '../people/page.ts'
import { type Asker, askAction } from './action-asking.ts'
import { ACTION_LIST, entryAccess, entryWords, listedAction } from './action-list.ts'
import { NEVER_THE_AGENTS, NOT_MOVED_YET } from './action-list-waiting.ts'

const ROLES: readonly (MemberAccess | undefined)[] = [undefined, 'viewer', 'editor', 'manager']
const REACH: Readonly<Record<string, readonly (MemberAccess | undefined)[]>> = {
  self: ROLES,
  viewer: ['viewer', 'editor', 'manager'],
  editor: ['editor', 'manager'],
  manager: ['manager'],
}

describe('the whole list', () => {
  test('names no action twice', () => {
    const names = [...ACTION_LIST, ...NOT_MOVED_YET, ...NEVER_THE_AGENTS].map(({ name }) => name)
    expect(new Set(names).size).toBe(names.length)
  })

  test('has a card for each change and none for a read, and each way back is told', () => {
    for (const { name, kind, card, putBack } of ACTION_LIST) {
      expect([name, card !== null]).toEqual([name, kind !== 'read'])
      expect([name, putBack.way === 'nothing_changes']).toEqual([name, kind === 'read'])
      if ('how' in putBack) expect(putBack.how.he).not.toBe('')
    }
  })

  test('always asks before it deletes, publishes or spends', () => {
    for (const { kind, alwaysAsks, area, name } of [...ACTION_LIST, ...NOT_MOVED_YET]) {
      const isGrave = ['delete', 'publish', 'spend'].includes(kind)
      const isAboutPeople =
        area === 'members' && kind === 'change' && ACTION_LIST.some(entry => entry.name === name)
      if (isGrave) expect([name, alwaysAsks]).toEqual([name, true])
      else if (!isAboutPeople) expect([name, alwaysAsks]).toEqual([name, false])
    }
  })

  test('reaches nothing of what the agent never does by another name', () => {
    const never = new Set(NEVER_THE_AGENTS.flatMap(({ calls }) => calls))
    for (const { name, calls } of [...ACTION_LIST, ...NOT_MOVED_YET]) {
      expect([name, calls.filter(call => never.has(call))]).toEqual([name, []])
    }
  })
})

test.each(ROLES)('with the access %s, exactly what it reaches may be asked', access => {
  for (const { name, access: needed } of ACTION_LIST) {
    for (const isMaker of [true, false, undefined]) {
      const asker: Asker = { ...(access && { access }), ...(isMaker !== undefined && { isMaker }) }
      const expected =
        needed === 'maker' ? isMaker === true && access !== 'viewer' : REACH[needed]?.includes(access)
      expect([name, askAction(name, asker, 'en').may]).toEqual([name, expected])
    }
  }
  for (const { name } of [...NOT_MOVED_YET, ...NEVER_THE_AGENTS]) {
    expect([name, askAction(name, { access: 'manager', isMaker: true }, 'he').may]).toEqual([name, false])
  }
})

test.each<[string, Asker, string, string | null]>([
  [
    'move_asset',
    { access: 'viewer', pageName: 'Soundcheck' },
    "Moving files is for Editors and Managers. You're a Viewer on Soundcheck.",
    'members',
  ],
  [
    'rename_asset',
    { access: 'editor' },
    "I can't help with renaming a file yet. You can do it in the Library.",
    'library',
  ],
  ['rename_asset', {}, 'Renaming a file is for Editors and Managers.', 'members'],
  ['fix_post', {}, "Fixing a Post is for the Post's Maker.", null],
  ['fix_post', { maker: 'amir' }, "Fixing a Post is for the Post's Maker, \u2068@amir\u2069.", null],
  [
    'accept_invitation',
    {},
    "I can't help with accepting an Invitation yet. You can do it in the bell, at the top of the window.",
    null,
  ],
  ['ok_redo', { access: 'viewer' }, "I can't help with making a Redo yet. You can do it in Home.", 'home'],
  ['constructor', { access: 'manager' }, "Vellora can't do that yet.", null],
])('asking for %s as %j is answered', (name, asker, sentence, screen) => {
  expect(askAction(name, asker, 'en')).toMatchObject({ may: false, sentence, screen })
})

test('a refusal in Hebrew joins its prefixes', () => {
  const sentenceOf = (name: string, asker: Asker) => {
    const answer = askAction(name, asker, 'he')
    return answer.may ? '' : answer.sentence
  }
  expect(sentenceOf('rename_asset', { access: 'editor' })).toBe(
    'עדיין אני לא יכול לשנות שם של קובץ. אפשר לעשות את זה בספרייה.',
  )
  expect(sentenceOf('move_asset', { access: 'viewer', pageName: 'Soundcheck' })).toContain(
    'אתה צופה ב-Soundcheck.',
  )
})

test("the program's own wrong names fail at once", () => {
  expect(() => listedAction('fly')).toThrow('"fly" is not on the Action list.')
  expect(() => entryAccess('fix_post')).toThrow('"fix_post" is not asked of a Member\'s access.')
  expect(() => entryWords('read_post')).toThrow('"read_post" is a read: it has no card.')
  expect(entryWords('go_live').leave).toBe('Not yet')
})
