import { expect, test } from 'vitest'
import { assetTypeOfFileName } from '../library/asset-file-types.ts'
import type { LibraryAsset } from '../library/library.ts'
import { lyricSongsOf } from '../library/pipeline-songs.ts'
import { cardLinks } from './card-links.ts'
import { cardNeeds, foldersUsed } from './card-needs.ts'
import { filesNow } from './chat-files.ts'
import { CARD, CLIP, FRESH, LINKED, MUSIC, OWN, TEN } from './fixtures/proposal-card.ts'
import { pipelineFromProposal } from './new-pipeline-request.ts'
import type { ProposalCard } from './proposal-card.ts'

test('a launch film is lent the screens that came for it, not the Folder that they went to', () => {
  const screen = {
    assetId: 'screen',
    name: 'Orders.png',
    type: 'image',
    folderId: 'f0',
    folderName: 'F',
  } as const
  const song = { ...screen, assetId: 'song', type: 'audio', folderId: 'music', folderName: 'music' } as const
  const card = { ...CARD, folders: [...TEN.slice(0, 1), MUSIC] }
  const film = pipelineFromProposal({ ...card, example: 'launch_film' }, 'recipe', [screen, song])
  expect(film).toMatchObject({ linkFolders: ['music'], linkAssets: ['screen'] })
  expect(pipelineFromProposal(card, 'recipe', [screen])).toMatchObject({ linkFolders: ['f0', 'music'] })
})

test('a lyric video is made of what came for it, also when its song went to the Music Folder', () => {
  const lyrics = { ...CLIP, id: 'lyrics', name: 'Bird.txt', type: 'document' } as const
  const song = { ...CLIP, id: 'song', folderId: 'music', name: 'Bird.mp3', type: 'audio' } as const
  const others = [CLIP, lyrics, song].map(asset => ({ ...asset, id: `other ${asset.id}` }))
  const library = { folders: [OWN, { ...OWN, ...MUSIC }], assets: [...others, CLIP, lyrics, song] }
  const dropped = [CLIP, lyrics, song].map(file => ({
    ...file,
    assetId: file.id,
    folderName: file === song ? 'music' : 'Own',
  }))
  const card: ProposalCard = { ...CARD, example: 'lyric_motion', folders: [...LINKED.folders, MUSIC] }
  const needsWith = (files: typeof dropped) => cardNeeds(card, library, cardLinks(card, files, library))
  expect(needsWith([]).map(({ need }) => need)).toEqual(['song'])
  expect(needsWith(dropped)).toEqual([])
  // Footage that lay there before is used where none came.
  expect(needsWith(dropped.slice(1))).toEqual([])
  const links = cardLinks(card, dropped, library)
  expect(foldersUsed(card, library, links)).toEqual(links)

  const { linkFolders = [], linkAssets = [] } = pipelineFromProposal(card, 'recipe', dropped)
  const saved = [...linkFolders.map(folderId => ({ folderId })), ...linkAssets.map(assetId => ({ assetId }))]
  expect(lyricSongsOf(library, saved)).toMatchObject({ ok: true, value: [{ song, lyrics, footage: [CLIP] }] })
})

test.each([
  ['clips and their song, in one Folder', 'footage_line', ['a.mp4', 'b.mp3'], 'Wedding', {}, ['f']],
  ['a song that went to the Music Folder', 'kinetic', ['b.mp3'], 'Music', {}, ['b.mp3']],
  ['the song of a launch film', 'launch_film', ['b.mp3'], 'Music', {}, ['b.mp3']],
  ['a song that came with a photo', 'kinetic', ['b.mp3', 'c.jpg'], 'Bread', {}, ['f', 'b.mp3']],
  ['a photo, for a Recipe composed for it', 'story', ['c.jpg'], 'Photos', FRESH, ['c.jpg']],
  ['a photo, beside all of its Folder', 'story', ['c.jpg'], 'Photos', { ...FRESH, partFolders: [] }, ['f']],
] as const)('a Pipeline is lent %s', (_, example, names, folderName, more, links) => {
  const dropped = names.map(name => {
    return { assetId: name, name, type: assetTypeOfFileName(name), folderId: 'f', folderName }
  })
  const folders = [{ id: 'f', name: folderName }]
  const card: ProposalCard = { ...CARD, partFolders: ['f'], ...more, example, folders }
  const { linkFolders = [], linkAssets = [] } = pipelineFromProposal(card, 'recipe', dropped)
  expect([...linkFolders, ...linkAssets]).toEqual(links)
})

test('a story is lent the photo that came for it, not those that lay beside it', () => {
  const photos = ['Bread.jpg', 'Passport.jpg'].map(
    name => ({ ...CLIP, id: name, name, type: 'image' }) as const,
  )
  const [bread] = photos
  const dropped = photos.slice(0, 1).map(photo => ({ ...photo, assetId: photo.id, folderName: 'Own' }))
  const card: ProposalCard = { ...CARD, ...LINKED, example: 'storybook', partFolders: ['own'] }
  const linksIn = (assets: readonly LibraryAsset[]) =>
    pipelineFromProposal(card, 'recipe', dropped, { folders: [OWN], assets })
  expect(linksIn(photos)).toMatchObject({ linkFolders: [], linkAssets: ['Bread.jpg'] })
  expect(linksIn(bread ? [bread] : [])).toMatchObject({ linkFolders: ['own'] })
})

test.each([
  ['all of a Folder where clips lay before the song of a line came', 'footage_line', 'b.mp3', 'own', ['own']],
  ['the screen of a film, which lies in a Folder inside its own', 'launch_film', 'c.png', 'inner', ['c.png']],
] as const)('a Pipeline links %s', (_, example, name, folderId, links) => {
  const file = { ...CLIP, id: name, name, folderId, type: assetTypeOfFileName(name) }
  const library = { folders: [OWN, { ...OWN, id: 'inner', parentId: OWN.id }], assets: [CLIP, file] }
  const card: ProposalCard = { ...CARD, ...LINKED, example, partFolders: [OWN.id] }
  const dropped = [{ ...file, assetId: name, folderName: '' }]
  const { linkFolders = [], linkAssets = [] } = pipelineFromProposal(card, 'recipe', dropped, library)
  expect([...linkFolders, ...linkAssets]).toEqual(links)
})

test('a song that came without its lyrics finds those of its name among others', () => {
  const asset = (name: string) => ({ ...CLIP, id: name, name, type: assetTypeOfFileName(name) })
  const assets = ['Bird.mp3', 'Bird.txt', 'Tree.mp3', 'Tree.txt', 'a.mp4'].map(asset)
  const card: ProposalCard = { ...CARD, example: 'lyric_motion', folders: LINKED.folders }
  const dropped = [{ ...asset('Bird.mp3'), assetId: 'Bird.mp3', folderName: 'Own' }]
  const { linkAssets } = pipelineFromProposal(card, 'recipe', dropped, { folders: [OWN], assets })
  expect(linkAssets).toEqual(['Bird.mp3', 'Bird.txt', 'a.mp4'])
})

test('a song that came without its lyrics never takes those of another one, wherever that one lies', () => {
  const asset = (name: string, folderId: string = CLIP.folderId) => ({
    ...CLIP,
    id: name,
    name,
    folderId,
    type: assetTypeOfFileName(name),
  })
  const tree = asset('Tree.mp3', MUSIC.id)
  const assets = [asset('Bird.txt'), asset('a.mp4'), tree]
  const card: ProposalCard = { ...CARD, example: 'lyric_motion', folders: [...LINKED.folders, MUSIC] }
  const dropped = [{ ...tree, assetId: tree.id, folderName: MUSIC.name }]
  const needsIn = (files: typeof assets) => {
    const library = { folders: [OWN, { ...OWN, ...MUSIC }], assets: files }
    return cardNeeds(card, library, cardLinks(card, dropped, library)).map(({ need }) => need)
  }
  for (const folderId of [MUSIC.id, 'not linked']) {
    const withBird = [asset('Bird.mp3', folderId), ...assets]
    expect(needsIn(withBird)).toEqual(['lyrics'])
    expect(needsIn([...withBird, asset('Tree.txt')])).toEqual([])
  }
})

test.each([
  ['with all that it needs', ['Tree.mp3', 'Tree.txt', 'Tree.mp4'], ['Tree.mp4']],
  ['without footage', ['Tree.mp3', 'Tree.txt'], ['Bird.mp4', 'Tree.mp4']],
])(
  'a song that came %s to the Folder of another one is the only one of its lyric video',
  (_, names, footage) => {
    const asset = (name: string) => ({ ...CLIP, id: name, name, type: assetTypeOfFileName(name) })
    const library = {
      folders: [OWN],
      assets: ['Bird.mp3', 'Bird.txt', 'Bird.mp4', 'Tree.mp3', 'Tree.txt', 'Tree.mp4'].map(asset),
    }
    const dropped = names.map(name => ({ ...asset(name), assetId: name, folderName: 'Own' }))
    const card: ProposalCard = { ...CARD, example: 'lyric_motion', folders: LINKED.folders }
    const { linkFolders, linkAssets = [] } = pipelineFromProposal(card, 'recipe', dropped, library)
    expect(linkFolders).toEqual([])
    expect(
      lyricSongsOf(
        library,
        linkAssets.map(assetId => ({ assetId })),
      ),
    ).toMatchObject({
      value: [{ song: { id: 'Tree.mp3' }, lyrics: { id: 'Tree.txt' }, footage: footage.map(id => ({ id })) }],
    })

    const alone = { folders: [OWN], assets: names.map(asset) }
    expect(pipelineFromProposal(card, 'recipe', dropped, alone)).toMatchObject({ linkFolders: [OWN.id] })
  },
)

test('what was edited or deleted since it came, or is too much to link alone, costs no other file its link', () => {
  const file = (name: string) =>
    ({ ...CLIP, assetId: name, name, folderName: 'Own', type: assetTypeOfFileName(name) }) as const
  const asset = (name: string, id = name) => ({ ...CLIP, name, id })
  const card: ProposalCard = { ...CARD, example: 'lyric_motion', folders: [...LINKED.folders, MUSIC] }
  const came = [{ ...file('Bird.mp3'), folderId: 'music', folderName: 'music' }, file('Bird.txt')]
  const library = { folders: [OWN], assets: [asset('Bird.mp3'), asset('Bird.txt', 'edited'), asset('1.mp4')] }
  const files = filesNow([...came, file('gone.mp4'), file('1.mp4')], library)
  expect(pipelineFromProposal(card, 'recipe', files)).toMatchObject({
    linkAssets: ['edited', '1.mp4', 'Bird.mp3'],
  })

  const clips = Array.from({ length: 200 }, (_, place) => file(`${place}.mp4`))
  expect(pipelineFromProposal(card, 'recipe', [...came, ...clips])).toMatchObject({
    linkFolders: [CLIP.folderId],
    linkAssets: ['Bird.mp3'],
  })
})
