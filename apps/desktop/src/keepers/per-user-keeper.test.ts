/*
 * Runs the per-user keeper, and the not-now keeper with the same dependencies, against a real JSON
 * file in a temporary folder. The session is a variable that `signIn` replaces, so one keeper can
 * be asked first for one person and then for another. Warnings land in an array, because the
 * keeper reports trouble with its file there and its promises still resolve.
 */
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { parsePageChoices, withPageChoice } from '@vellora/records/people/page-choices.ts'
import type { SessionState } from '@vellora/records/people/session-state.ts'
import { expect, onTestFinished, test } from 'vitest'
import { jsonFile } from '../files/json-file.ts'
import { createNotNowKeeper } from './not-now-keeper.ts'
import { createPerUserKeeper } from './per-user-keeper.ts'

const ALL = { kind: 'all' } as const

function signedInAs(id: string): SessionState {
  const user = { id, username: id, email: 'a@b.c', emailConfirmedAt: null, displayName: id, photo: null }
  return { phase: 'signed_in', user, computer: { id: 'c1', name: 'Desk' } }
}

/**
 * Without `content` the file does not exist at first; the folder around it is removed when the
 * test finishes.
 */
async function keeperOver(content?: string) {
  const folder = await mkdtemp(join(tmpdir(), 'per-user-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  const file = join(folder, 'page-choices.json')
  if (content !== undefined) await writeFile(file, content)
  let state: SessionState = signedInAs('ana')
  const lines: string[] = []
  const deps = {
    session: { state: () => state },
    store: jsonFile(file),
    logger: { warn: (line: string) => lines.push(line) },
    what: 'The choice',
  }
  const keeper = createPerUserKeeper({ ...deps, parseAll: parsePageChoices, withKept: withPageChoice })
  const signIn = (next: SessionState) => {
    state = next
  }
  return { deps, keeper, file, lines, signIn }
}

test('each person reads their own record, as soon as it is kept', async () => {
  const { keeper, signIn } = await keeperOver()
  // Not awaited on purpose: the read below has to wait its turn behind this write and then find
  // the new record.
  void keeper.keep(ALL)
  expect(await keeper.read()).toEqual(ALL)
  signIn(signedInAs('ben'))
  expect(await keeper.read()).toBeUndefined()
  await keeper.keep({ kind: 'page', pageId: 'p1' })
  signIn(signedInAs('ana'))
  expect(await keeper.read()).toEqual(ALL)
})

test('with nobody signed in there is nothing to read and nothing is kept', async () => {
  const { keeper, file, signIn } = await keeperOver()
  signIn({ phase: 'signed_out' })
  await keeper.keep(ALL)
  expect(await keeper.read()).toBeUndefined()
  // ENOENT shows that `keep` returned before any write: not even an empty file was made.
  await expect(readFile(file)).rejects.toThrow(/ENOENT/)
})

test('a record that does not read goes with the next keep', async () => {
  // Ben's page choice has no `pageId`, so parsing leaves it out, while Eva's stays. `keep` writes
  // back the parsed records plus Ana's, which is how the unreadable one disappears from the file.
  const { keeper, file } = await keeperOver('{"ben": {"kind": "page"}, "eva": {"kind": "all"}}')
  await keeper.keep(ALL)
  expect(JSON.parse(await readFile(file, 'utf8'))).toEqual({ eva: ALL, ana: ALL })
})

test('a file that cannot be read is logged and never overwritten', async () => {
  const { keeper, file, lines } = await keeperOver()
  // A folder at the file's path makes the read fail with EISDIR. `keep` then gives up before
  // writing, since writing without the old records would lose other people's.
  await mkdir(file)
  await keeper.keep(ALL)
  expect(await keeper.read()).toBeUndefined()
  expect(lines).toEqual([
    'The choice was not kept: the file could not be read (EISDIR).',
    'The choice could not be read (EISDIR).',
  ])
})

test('a damaged file counts as empty, and the log says where it went', async () => {
  const { keeper, lines } = await keeperOver('{"ana": ')
  expect(await keeper.read()).toBeUndefined()
  expect(lines).toEqual([expect.stringMatching(/"page-choices.json" is damaged. It was set aside/)])
})

test('answers given at once all land, each person has their own, and nonsense changes nothing', async () => {
  const { deps, signIn } = await keeperOver()
  const keeper = createNotNowKeeper(deps)
  void keeper.say('page', 'wan')
  void keeper.say('page', 'flux')
  // An object is no usable key, so this answer must leave the two before it as they are.
  void keeper.say({}, 'ltx')
  expect(await keeper.read()).toEqual({ page: ['wan', 'flux'] })

  signIn(signedInAs('ben'))
  expect(await keeper.say('page', 'ltx')).toEqual({ page: ['ltx'] })
  signIn(signedInAs('ana'))
  expect(await keeper.read()).toEqual({ page: ['wan', 'flux'] })
})
