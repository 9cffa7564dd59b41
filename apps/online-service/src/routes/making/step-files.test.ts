/*
 * Tests the limits on what a making's steps may leave online: the size and place of a single file,
 * and the sum of all saved results.
 */
import { expect, test } from 'vitest'
import { testAccess } from '../../fixtures/test-access.ts'

// An object whose valueOf and toString aren't functions throws when compared with a number, so 400
// shows that the type is checked before the size.
test.each([
  [{ valueOf: 1, toString: 1 }, 400],
  [2 ** 40, 413],
  [10, 200],
])("links for a step's file of the size %j are answered with %i", async (size, status) => {
  const { ask, people, places } = await testAccess()
  const path = `/posts/${places.postId}/versions/1/steps/words/files/upload-links`
  const json = { files: [{ path: 'words/words.json', size }] }
  expect(await ask('POST', path, { token: people.manager.token, json })).toMatchObject({ status })
})

// The step is words, so three of these paths lie outside its folder. The one in words/.claude lies
// inside and is refused all the same.
test.each(['pick-up-ok.json', '.claude/settings.json', 'words/.claude/settings.json', 'video/video.mp4'])(
  'a step leaves no file as %s',
  async path => {
    const { ask, people, places } = await testAccess()
    const links = `/posts/${places.postId}/versions/1/steps/words/files/upload-links`
    const json = { files: [{ path, size: 10 }] }
    expect(await ask('POST', links, { token: people.manager.token, json })).toMatchObject({ status: 400 })
  },
)

test('a making leaves only so much online, as all of it is read whenever somebody opens the Post', async () => {
  const { ask, people, places } = await testAccess()
  const save = async (step: number, ended: object) => {
    const path = `/posts/${places.postId}/versions/1/steps/step${step}`
    const json = { state: 'done', position: step, attempts: 1, ...ended }
    return (await ask('PUT', path, { token: people.manager.token, json })).status
  }
  const text = { page: 'x'.repeat(261_900) }
  // Sixteen texts of 261,900 characters make 4,190,400 bytes, just under the 4,194,304 allowed, so
  // the next one goes over.
  for (let step = 0; step < 16; step++) expect(await save(step, { text })).toBe(200)
  expect(await save(16, { text })).toBe(413)
  // Whoever takes the Post over collects what was ordered, and buys nothing twice.
  const orders = { jobs: [{ ids: ['job'], credits: 40 }] }
  // Has no text, so twice the limit applies and it still fits after the refused save.
  const ordered = { state: 'failed', error: 'x'.repeat(2000), creditsUsed: 40, orders }
  for (let step = 17; step < 19; step++) expect(await save(step, ordered)).toBe(200)
})
