import { expect, test } from 'vitest'
import { createPageReads } from './page-reads.ts'

test('a Page is read once for all who ask, and again after a change or a failure', async () => {
  const asked: string[] = []
  let ok = true
  const pages = createPageReads(async pageId => {
    asked.push(pageId)
    return { ok }
  })
  const readBoth = () => Promise.all(['one', 'one', 'two'].map(pages.read))
  await readBoth()
  await readBoth()
  expect(asked).toEqual(['one', 'two'])

  const early = pages.read('one')
  pages.changed('one')
  ok = false
  expect([await early, await pages.read('one')]).toEqual([{ ok: true }, { ok: false }])
  await readBoth()
  expect(asked).toEqual(['one', 'two', 'one', 'one'])
})
