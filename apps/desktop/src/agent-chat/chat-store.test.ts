import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { startAgentChat } from '@vellora/records/agent/chat/agent-chat.ts'
import { expect, onTestFinished, test } from 'vitest'
import { createChatStore } from './chat-store.ts'

const CHAT = startAgentChat({ id: 'c1', at: '2026-11-16T10:00:00.000Z' })

async function storing() {
  const root = await mkdtemp(join(tmpdir(), 'vellora-chats-'))
  onTestFinished(() => rm(root, { recursive: true }))
  const warnings: string[] = []
  const store = createChatStore(root, { warn: line => warnings.push(line) })
  return { store, warnings, folder: join(root, 'u1') }
}

test('work on one chat keeps its order, and a removal takes what a crash left too', async () => {
  const { store, folder } = await storing()
  expect(await store.list('u1')).toEqual({ chats: [], damaged: [] })
  const writes = ['A much longer first title', 'Last'].map(title => store.write('u1', { ...CHAT, title }))
  expect(await store.read('u1', 'c1')).toEqual({ ...CHAT, title: 'Last' })
  await Promise.all(writes)
  await writeFile(join(folder, 'c1.json.part'), 'half')
  await store.remove('u1', 'c1')
  await store.remove('u1', 'never')
  expect(await readdir(folder)).toEqual([])
})

test('a damaged chat is set aside and named once, and foreign files are left alone', async () => {
  const { store, folder, warnings } = await storing()
  await store.write('u1', CHAT)
  const files = {
    'c2.json': `\uFEFF${JSON.stringify({ ...CHAT, id: 'c2' })}`,
    'copied.json': JSON.stringify(CHAT),
    'broken.json': '{"id":',
    'no id.json': '{}',
    'c3.json.part': '{',
    'changes.record': '{}',
  }
  for (const [name, text] of Object.entries(files)) await writeFile(join(folder, name), text)
  const { chats, damaged } = await store.list('u1')
  expect(chats.map(({ id }) => id).toSorted()).toEqual(['c1', 'c2'])
  expect(damaged).toEqual([expect.stringContaining(join(folder, 'broken.json.'))])
  expect(await readFile(damaged[0] ?? '', 'utf8')).toBe('{"id":')
  expect(warnings).toHaveLength(4)
  expect((await store.list('u1')).damaged).toEqual([])
  expect(await readFile(join(folder, 'copied.json'), 'utf8')).toBe(files['copied.json'])
})

test('no path is built from an id that is none', async () => {
  const { store } = await storing()
  await expect(store.list('..')).rejects.toThrow("That is not a Member of Vellora's.")
  await expect(store.remove('u1', '../u2/c1')).rejects.toThrow("That is not a chat of Vellora's.")
})
