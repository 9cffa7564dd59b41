import { setVersionFile } from '@vellora/online-service/domain/posts/post-files.ts'
import { testAccess } from '@vellora/online-service/fixtures/test-access.ts'
import { HOUR_MS } from '@vellora/records/core/calendar-days.ts'
import { expect, test, vi } from 'vitest'
import { onlineAssetLink } from '../../library-cache/library-source.ts'
import { MOST_LINKS } from '../../library-cache/link-cache.ts'
import { onlinePostPictures } from '../../post-media/post-pictures-source.ts'
import { onlinePostVideo } from '../../post-media/post-video-source.ts'
import { signedInAt } from '../../session/fixtures/test-service.ts'
import { libraryMediaHandler, postPictureHandler, postVideoHandler } from './linked-media.ts'
import { mediaByHost } from './media-scheme.ts'

async function storedMedia() {
  const { service, address, people, places, passTime } = await testAccess()
  const { pageId, postId = '', assetId } = places
  const deps = signedInAt(address, people.editor.token)
  const answer = mediaByHost(
    new Map([
      ['library', libraryMediaHandler(onlineAssetLink(deps), { fetch })],
      ['post', postVideoHandler(onlinePostVideo(deps), { fetch })],
      ['post-picture', postPictureHandler(onlinePostPictures(deps), { fetch })],
    ]),
  )
  return {
    passTime,
    video: `post/${pageId}/${postId}/1`,
    pictures: `post-picture/${pageId}/${postId}/1`,
    asset: `library/${pageId}/${assetId}`,
    ask: (path: string, init?: RequestInit) => answer(new Request(`vellora-media://${path}`, init)),
    store(kind: 'video' | 'picture', number: number, text: string) {
      const { id } = service.files.add(Buffer.from(text), 'text/html')
      setVersionFile(service, { postId, version: 1, kind, number }, id)
    },
  }
}

test('stored files are passed on in ranges, under the type of their address', async () => {
  const { ask, store, video, asset } = await storedMedia()
  expect((await ask(video)).status).toBe(404)
  store('video', 1, '0123456789')

  const part = await ask(`${video}?a=12`, { headers: { range: 'bytes=2-4' } })
  expect([part.status, await part.text()]).toEqual([206, '234'])
  expect(Object.fromEntries(part.headers)).toMatchObject({
    'content-type': 'video/mp4',
    'content-range': 'bytes 2-4/10',
  })
  expect((await ask(video, { headers: { range: 'bytes=10-' } })).status).toBe(416)
  expect(await (await ask(`${asset}/svg`)).text()).toBe('Menu')
})

test('an address that does not read names nothing', async () => {
  const { ask, store, video, pictures, asset } = await storedMedia()
  store('video', 1, 'video')
  store('picture', 1, 'one')
  const wrong = [
    ...['?a=0', '?a=0012', '?a=1234567890', '?b=1', '/1'].map(ending => video + ending),
    ...['/0', '/01', '/1/1', '/1?a=1', ''].map(ending => pictures + ending),
    ...['/exe', '/MP4', '/constructor', '/mp4/x', '/mp4?x', ''].map(ending => asset + ending),
  ]
  for (const address of wrong) expect((await ask(address)).status, address).toBe(404)
})

test('a picture added since the links were read is found, and links that the storage refuses are renewed', async () => {
  const { ask, store, pictures, passTime } = await storedMedia()
  const picture = async (number: number) => (await ask(`${pictures}/${number}`)).text()
  store('picture', 1, 'one')
  expect(await picture(1)).toBe('one')
  store('picture', 2, 'two')
  expect(await picture(2)).toBe('two')
  expect((await ask(`${pictures}/3`)).status).toBe(404)

  passTime(2 * HOUR_MS)
  expect(await picture(1)).toBe('one')
})

function fakeStorage(status = 200) {
  const clock = { now: 0 }
  const link = vi.fn(async () => ({
    url: 'https://storage.test/v',
    expiresAt: new Date(clock.now + HOUR_MS).toISOString(),
  }))
  const answer = postVideoHandler(
    { link },
    { fetch: async () => new Response('', { status }), now: () => clock.now },
  )
  const play = async (version = 1) =>
    (await answer(new Request(`vellora-media://post/a/b/${version}`))).status
  return { clock, link, play }
}

test('one link serves every request until its last minute, or until 60 others were used since', async () => {
  const { clock, link, play } = fakeStorage()
  await Promise.all([play(), play()])
  clock.now = HOUR_MS - 61_000
  await play()
  expect(link).toHaveBeenCalledTimes(1)
  clock.now += 1000
  await play()
  expect(link).toHaveBeenCalledTimes(2)

  for (let other = 0; other < MOST_LINKS; other++) await play(2 + other)
  link.mockClear()
  await play(2)
  await play(1)
  expect(link).toHaveBeenCalledTimes(1)
})

test('a failed link request is not kept, and a second refusal is given up on', async () => {
  const { link, play } = fakeStorage()
  link.mockRejectedValueOnce(new Error('away'))
  expect([await play(), await play()]).toEqual([502, 200])

  const refusing = fakeStorage(403)
  expect(await refusing.play()).toBe(502)
  expect(refusing.link).toHaveBeenCalledTimes(2)
})
