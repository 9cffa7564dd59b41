import { HEBREW } from '@vellora/hebrew/he.ts'
import { addWords, speakAlways } from '@vellora/records/core/words.ts'
import type { FilingDone } from '@vellora/records/library/filing-progress.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'
import { expect, test, vi } from 'vitest'
import { createFilingStore } from './filing-store.ts'

const FILED: FilingDone = {
  filed: [{ assetId: 'a1', name: 'a.mp4', folderId: 'f1', folderName: 'Video', newFolder: true }],
  notFiled: [],
  madeFolderIds: ['f1'],
}
const AWAY = { ok: false, message: 'Away.', retryable: true } as const

function filing(undone: WindowCallAnswer<number> = AWAY) {
  const calls: { readonly what: string; readonly answer: (answer: WindowCallAnswer<FilingDone>) => void }[] =
    []
  const send = (pageId: string, what: unknown) =>
    new Promise<WindowCallAnswer<FilingDone>>(answer => calls.push({ what: `${pageId} ${what}`, answer }))
  const store = createFilingStore({
    file: send,
    resend: send,
    cancel: async () => ({ ok: true, value: null }),
    undo: async () => undone,
    onProgress: () => () => {},
  })
  async function finish(answer: WindowCallAnswer<FilingDone>) {
    const before = store.get()
    calls.at(-1)?.answer(answer)
    await vi.waitUntil(() => store.get() !== before, { interval: 1 })
  }
  return { store, finish, calls, sent: () => calls.map(({ what }) => what) }
}

test("drops are filed one at a time; a cancel and an outcome touch no other Page's", async () => {
  const { store, finish, sent } = filing()
  store.accept('bakery', ['one'])
  store.accept('bakery', ['two'])
  store.accept('garden', ['three'])
  expect(store.get().filing).toEqual({ pageId: 'bakery', count: 3 })

  await store.cancel('bakery')
  await finish({ ok: true, value: { ...FILED, cancelled: true } })
  await finish({ ok: true, value: FILED })
  expect(sent()).toEqual(['bakery one', 'garden three'])
  expect(store.get().filing).toBeUndefined()
  expect(store.get().said.get('bakery')?.undo).toEqual({ assetIds: ['a1'], folderIds: ['f1'] })
  expect(store.get().said.get('garden')?.text).toBe('The agent filed 1 Asset into Videos (new Folder).')
})

test('Undo and Send again are offered again after they failed', async () => {
  const { store, finish, sent } = filing()
  store.accept('bakery', ['one'])
  await finish({ ok: true, value: FILED })
  await store.undo('bakery')
  expect(store.get().said.get('bakery')).toMatchObject({ text: 'Away.', undo: { assetIds: ['a1'] } })

  store.accept('bakery', ['two'])
  await finish({ ok: true, value: { ...FILED, resendId: 'r1' } })
  store.sendAgain('bakery')
  store.sendAgain('bakery')
  await finish(AWAY)
  expect(sent()).toEqual(['bakery one', 'bakery two', 'bakery r1'])
  expect(store.get().said.get('bakery')).toMatchObject({ text: 'Away.', resendId: 'r1' })
})

test('what can not be used of a drop stays to be read, without its Undo', async () => {
  const { store, finish } = filing()
  const [file] = FILED.filed
  store.accept('bakery', ['one'])
  await finish({ ok: true, value: { ...FILED, filed: file ? [{ ...file, isUnreadable: true }] : [] } })
  expect(store.get().said.get('bakery')?.undo).toBeDefined()
  store.timeOut('bakery')
  expect(store.get().said.get('bakery')).toEqual({
    text: expect.stringContaining("can't open"),
    namesLosses: true,
  })

  store.accept('bakery', ['two'])
  await finish({ ok: true, value: FILED })
  store.timeOut('bakery')
  expect(store.get().said.get('bakery')).toBeUndefined()
})

test('a drop that is being taken back as its time runs out is not told of afterwards', async () => {
  const { store, finish } = filing({ ok: true, value: 0 })
  store.accept('bakery', ['one'])
  await finish({ ok: true, value: { ...FILED, notFiled: [{ name: 'b.exe', problem: 'No.' }] } })
  const undone = store.undo('bakery')
  store.timeOut('bakery')
  await undone
  expect(store.get().said.get('bakery')).toBeUndefined()
})

test('the next person to sign in sees nothing of the drops of the last', async () => {
  const { store, calls, finish, sent } = filing()
  store.accept('bakery', ['one'])
  store.accept('bakery', ['two'])
  store.forget()
  store.accept('garden', ['three'])
  calls[0]?.answer({ ok: true, value: FILED })
  await finish(AWAY)
  expect([sent(), [...store.get().said.keys()]]).toEqual([['bakery one', 'garden three'], ['garden']])
})

test.each([
  [1, 'קובץ אחד נשאר בספרייה: בינתיים מסלול תוכן משתמש בו.'],
  [3, '3 קבצים נשארים בספרייה: בינתיים מסלולי תוכן משתמשים בהם.'],
])('an Undo says in Hebrew that %i of its files stay', async (kept, words) => {
  addWords('he', HEBREW)
  speakAlways('he')
  const { store, finish } = filing({ ok: true, value: kept })
  store.accept('bakery', ['one'])
  await finish({ ok: true, value: FILED })
  await store.undo('bakery')
  speakAlways('en')
  expect(store.get().said.get('bakery')).toEqual({ text: words })
})
