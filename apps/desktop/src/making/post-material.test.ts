import { mkdir, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { PipelineLink } from '@vellora/records/library/library-use.ts'
import { expect, onTestFinished, test } from 'vitest'
import { PermanentStepFailure } from '../runner/run/step-failures.ts'
import type { MaterialParts } from './library-material.ts'
import { lyricSources } from './lyric-sources.ts'
import { libraryPictures, MOST_PICTURES, memberFiles, musicFolderTracks } from './post-material.ts'
import {
  MORE_CLIPS_NEEDED,
  SNAP_SOURCE_UNKNOWN,
  TALKING_CLIPS_FOLDER,
  talkingSources,
} from './talking-sources.ts'

type Kind = 'image' | 'video' | 'audio' | 'document'
const LINKED = [{ folderId: 'own' }, { folderId: 'music' }, { leftOutAssetId: 'hum.mp3' }]

test('a Post gets the pictures, files and music that its Pipeline links', async () => {
  const pictures = Array.from({ length: 30 }, (_, place) => asset('own', `${place}.png`, 'image'))
  const { parts, asked } = libraryOf([
    asset('brand', 'logo.png', 'image'),
    ...pictures,
    asset('music', 'song.mp3', 'audio'),
    asset('music', 'hum.mp3', 'audio'),
  ])
  const found = await libraryPictures(parts)()
  expect(found).toHaveLength(MOST_PICTURES)
  expect(found[0]).toEqual({ id: '0.png', name: '0.png', file: '/copies/0.png' })
  expect(await memberFiles(parts)('logo')).toEqual(['/copies/logo.png'])
  expect(await memberFiles(parts)('videos')).toEqual([])
  expect(await musicFolderTracks(parts)()).toEqual([])
  expect(asked.at(-1)).toEqual([{ folderId: 'music' }, { leftOutAssetId: 'hum.mp3' }])
  expect(await musicFolderTracks({ ...parts, pipelineId: 'other' })()).toBeUndefined()
})

test('a lyric Post gets the song whose turn it is, with one performance of it', async () => {
  const { parts } = libraryOf([
    asset('own', 'calm.mp3', 'audio'),
    asset('own', 'calm.txt', 'document'),
    asset('own', 'loud.mp3', 'audio'),
    asset('own', 'loud.txt', 'document'),
    asset('own', 'garden.mp4', 'video'),
    asset('own', 'stage.mp4', 'video'),
  ])
  const offered: unknown[] = []
  const rotation = {
    async songFor(...[songs, lyrics]: readonly (readonly unknown[])[]) {
      offered.push(songs, lyrics)
      return 'loud.mp3'
    },
  }
  const sources = lyricSources({ ...parts, postId: 'a', rotation })
  const brought = await sources()
  expect(offered).toEqual([
    ['calm.mp3', 'loud.mp3'],
    ['calm.txt', 'loud.txt'],
  ])
  expect(brought).toMatchObject({ songId: 'loud.mp3', lyrics: { file: '/copies/loud.txt' }, synced: true })
  expect(brought.footage).toHaveLength(1)
  expect(await sources()).toEqual(brought)
  await expect(lyricSources({ ...parts, pipelineId: 'other' })()).rejects.toBeInstanceOf(PermanentStepFailure)
})

test('each Post takes a clip of its own and keeps it, and its other parts find it', async () => {
  const folder = await dataFolder()
  const { parts } = libraryOf([asset('own', 'one.mp4', 'video'), asset('own', 'two.mp4', 'video')])
  const clipFor = (postId: string, snap?: { sourcePostId: string }) =>
    talkingSources({ ...parts, folder, postId, snap })().then(({ clipId }) => clipId)
  expect([await clipFor('a'), await clipFor('b'), await clipFor('a')]).toEqual([
    'one.mp4',
    'two.mp4',
    'one.mp4',
  ])
  await expect(clipFor('c')).rejects.toThrow(MORE_CLIPS_NEEDED)
  expect(await clipFor('d', { sourcePostId: 'b' })).toBe('two.mp4')
  await expect(clipFor('e', { sourcePostId: 'gone' })).rejects.toThrow(SNAP_SOURCE_UNKNOWN)
})

test('a record of clips that cannot be read just now is not begun anew', async () => {
  const folder = await dataFolder()
  const { parts } = libraryOf([asset('own', 'one.mp4', 'video')])
  const sources = talkingSources({ ...parts, folder, postId: 'a' })
  await sources()
  const file = join(folder, TALKING_CLIPS_FOLDER, 'p', 'l.json')
  await rm(file)
  // It fails to be read as a locked file does.
  await mkdir(file)
  await expect(sources()).rejects.toThrow(/EISDIR/)
})

function asset(folderId: string, name: string, type: Kind) {
  return { id: name, pageId: 'p', folderId, name, type, size: 1 }
}

/** A Library whose Pipeline "l" links a Folder of its own and the Music Folder, all of it held as files. */
function libraryOf(given: readonly ReturnType<typeof asset>[]) {
  const asked: (readonly PipelineLink[])[] = []
  const extras = { description: '', filedByAgent: false, addedBy: '', savedFromPost: null, addedAt: '' }
  const assets = given.map(one => ({ ...one, ...extras }))
  const folders = ['brand', 'own', 'music'].map(id => ({
    id,
    pageId: 'p',
    name: id,
    isBrand: id === 'brand',
  }))
  const parts: MaterialParts = {
    view: {
      view: async () => ({ folders, assets, pipelines: [{ id: 'l', name: 'Bread', linked: LINKED }] }),
    },
    cache: {
      async prepare(_, links) {
        asked.push(links)
        return { assets: assets.map(one => ({ asset: one, file: `/copies/${one.id}` })), musicTracks: [] }
      },
    },
    pageId: 'p',
    pipelineId: 'l',
  }
  return { parts, asked }
}

async function dataFolder(): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'vellora-clips-'))
  onTestFinished(() => rm(folder, { recursive: true, force: true }))
  return folder
}
