/*
 * Takes one Page through its settings against a test online service: edits, a second Member,
 * deletion, and a read after it is gone. The steps build on each other, so their order matters.
 */
import { members } from '@vellora/online-service/domain/pages.ts'
import { testService } from '@vellora/online-service/fixtures/test-service.ts'
import { expect, test } from 'vitest'
import { onlinePageSettings } from '../../page-settings/page-settings-source.ts'
import { PAGE_SETTINGS_CHANNELS } from '../../page-settings/window-calls.ts'
import { signedInAt } from '../../session/fixtures/test-service.ts'
import { askHandlers } from '../fixtures/ask-handlers.ts'
import { pageSettingsHandlers } from './page-settings.ts'

const { read, change, delete: deletePage } = PAGE_SETTINGS_CHANNELS

test('a Page is changed a field at a time, and deleted only by the name it has now', async () => {
  const online = await testService()
  const ana = online.join('ana')
  const pageId = await online.makePage(ana, 'Bakery')
  const ask = askHandlers(pageSettingsHandlers(onlinePageSettings(signedInAt(online.address, ana.token))))
  const refusal = (words: string) => ({ message: expect.stringContaining(words), retryable: false })

  // A change that names no field is refused, with the same words as a missing name.
  expect(await ask(change, pageId, {})).toMatchObject(refusal('Give the Page a name.'))
  await ask(change, pageId, { colour: '#0B6B5F' })
  await ask(change, pageId, { name: ' Rye ' })
  // Both changes are kept although each named one field. The name has lost its spaces and the
  // colour is in small letters.
  expect(await ask(read, pageId)).toMatchObject({
    value: { name: 'Rye', colour: '#0b6b5f', managers: [{ username: 'ana' }], counts: { members: 1 } },
  })

  // A second Member gives the deletion somebody to write to.
  online.service.store.insert(members, {
    pageId,
    personId: online.join('ben').id,
    access: 'viewer',
    joinedAt: '',
  })
  expect(await ask(deletePage, pageId, '  ')).toMatchObject(refusal("Type the Page's name"))
  // The old name no longer counts after the rename to Rye.
  expect(await ask(deletePage, pageId, 'Bakery')).toMatchObject(refusal('it was renamed'))
  // Deleting again gives the same answer, so a repeated press does no harm.
  for (const _ of ['first', 'again']) {
    expect(await ask(deletePage, pageId, 'Rye')).toEqual({ ok: true, value: { deleted: true } })
  }
  expect(await ask(read, pageId)).toMatchObject(refusal('That Page is not there any more.'))
  // Two deletions send one mail, to ben and not to ana, who deleted the Page.
  expect(online.mails()).toEqual([expect.stringContaining('ben@example.com')])
})
