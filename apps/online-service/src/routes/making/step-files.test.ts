import { expect, test } from 'vitest'
import { testAccess } from '../../fixtures/test-access.ts'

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
  const save = async (step: number) => {
    const path = `/posts/${places.postId}/versions/1/steps/step${step}`
    const json = { state: 'done', position: step, attempts: 1, text: { page: 'x'.repeat(250_000) } }
    return (await ask('PUT', path, { token: people.manager.token, json })).status
  }
  for (let step = 0; step < 15; step++) expect(await save(step)).toBe(200)
  expect([await save(15), await save(16), await save(17)]).toContain(413)
})
