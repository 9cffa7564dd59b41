import { expect, test } from 'vitest'
import { assetTypeOfFileName } from '../library/asset-file-types.ts'
import type { LibraryAsset } from '../library/library.ts'
import { lyricSongsOf } from '../library/pipeline-songs.ts'
import { EXAMPLE_BLUEPRINTS } from '../pipelines/recipe/example-blueprints.ts'
import { filesNow } from './chat-files.ts'
import type { ProposalCard } from './proposal-card.ts'
import {
  cardInMakersWorld,
  cardNeeds,
  cardWithLibraryMusic,
  foldersUsed,
  pipelineFromProposal,
} from './proposal-card-uses.ts'

const CARD: ProposalCard = {
  name: 'Surf',
  goal: '',
  example: 'motion_promo',
  channels: [{ id: 'c1', platform: 'tiktok', name: 'Waves' }],
  cadence: [{ period: 'day', time: '12:00', channelTimes: [] }],
  autonomy: 'manual',
  endsOn: null,
  format: 'reel',
  picturesFrom: 1,
  picturesTo: 1,
  storyKind: 'picture',
  alsoStory: false,
}
const COPY = { ...CARD, recipeFrom: { pipelineId: 'l1', name: 'Words' } }
const ROUTED = cardInMakersWorld(CARD)
const MUSIC = { id: 'music', name: 'music', assets: 2, kinds: '2 tracks', tracks: 2 }
const TEN = Array.from({ length: 10 }, (_, place) => ({ id: `f${place}`, name: 'F' }))

test('tools are picked once, and keep what the Member needs of a step', () => {
  const earlier = (ROUTED.tools ?? []).map(tool => ({ ...tool, need: { words: 'Drums', hebrew: true } }))
  const again = cardInMakersWorld({ ...CARD, example: 'storybook' }, undefined, earlier)
  expect(again.tools?.map(({ step, need }) => `${step} ${need.words}`)).toEqual([
    'voice Drums',
    'pictures Pictures for the scenes',
    'music_and_sound Drums',
  ])
  for (const card of [ROUTED, COPY]) expect(cardInMakersWorld(card)).toBe(card)
})

const FRESH: ProposalCard = {
  ...CARD,
  start: 'built_fresh',
  blueprint: {
    blueprint: 1,
    size: [1080, 1920],
    length: 9,
    parts: [{ id: 'song', kind: 'sound', role: 'music', from: { linked: 'music' } }],
  },
}

test.each([
  ['can do without, and there are none', ROUTED, [{ ...MUSIC, tracks: 0 }], {}],
  [
    'can do without',
    { ...ROUTED, folders: TEN },
    [MUSIC],
    { folders: [...TEN.slice(0, 9), { id: 'music', name: 'music' }] },
  ],
  ['needs, and there are none', FRESH, [], { musicNeedsTracks: true }],
  [
    'needed, and there are some now',
    { ...FRESH, musicNeedsTracks: true },
    [{ ...MUSIC, name: 'מוזיקה' }],
    { folders: [{ id: 'music', name: 'מוזיקה' }] },
  ],
  [
    'a launch film is cut to',
    { ...CARD, example: 'launch_film' },
    [MUSIC],
    { folders: [{ id: 'music', name: 'music' }] },
  ],
  [
    'a copied launch film is cut to',
    { ...COPY, example: 'launch_film' },
    [MUSIC],
    { folders: [{ id: 'music', name: 'music' }] },
  ],
  [
    "its videos' line is cut to",
    { ...CARD, example: 'footage_line', folders: TEN.slice(0, 1) },
    [MUSIC],
    { folders: [...TEN.slice(0, 1), { id: 'music', name: 'music' }] },
  ],
  [
    'leaves for those in a Folder of its own',
    { ...CARD, example: 'footage_line', folders: TEN.slice(0, 1) },
    [MUSIC, { ...MUSIC, id: 'f0', name: 'F' }],
    { folders: TEN.slice(0, 1) },
  ],
  ['has linked', { ...ROUTED, folders: [MUSIC] }, [MUSIC], { folders: [MUSIC] }],
  ['does not use', { ...CARD, start: 'built_fresh', blueprint: EXAMPLE_BLUEPRINTS.story }, [MUSIC], {}],
] as const)('a card with songs that it %s', (_, card, folders, more) => {
  const { folders: own, musicNeedsTracks, ...rest }: ProposalCard = card
  expect(cardWithLibraryMusic(card, folders)).toEqual({ ...rest, ...more })
})

test('a card with a song of its own plays no other, whatever tool could make one', () => {
  const tools = ROUTED.tools?.map(tool => ({ ...tool, tool: 'elevenlabs', cost: 'paid' }) as const)
  const song = { assetId: 's', name: 's.mp3', type: 'audio', folderId: 'f0', folderName: 'F' } as const
  const card = { ...CARD, ...(tools && { tools }), folders: TEN.slice(0, 1), partFolders: ['f0'] }
  expect(cardWithLibraryMusic(card, [MUSIC], [song])).toMatchObject({
    folders: [{ id: 'f0' }],
    tools: [{ tool: 'elevenlabs' }, { tool: 'stand-in:library-music', cost: 'free' }],
  })
})

const OWN = { id: 'own', pageId: 'p', name: 'Own', isBrand: false }
const CLIP = { id: 'a', pageId: 'p', folderId: 'own', name: 'a.mp4', type: 'video', size: 1 } as const
const LINKED = { folders: [{ id: 'own', name: 'Own' }] }

test.each([
  ['a talking Post', { example: 'talking' }, ['clip']],
  ['one whose clips are linked', { example: 'talking', ...LINKED }, []],
  ['a launch film', { example: 'launch_film', ...LINKED }, ['screens', 'track']],
  ['a copied Recipe', { example: 'talking', recipeFrom: COPY.recipeFrom }, []],
  ['a fresh Post near a talking one', { ...FRESH, example: 'talking' }, []],
] as const)('before anything is built, the card of %s says what it needs', (_, card, needs) => {
  const missing = cardNeeds({ ...CARD, ...card }, { folders: [OWN], assets: [CLIP] })
  expect(missing.map(({ need }) => need)).toEqual(needs)
})

test('a card that copies a Recipe needs what that Recipe needs, once it is read', () => {
  const library = { folders: [OWN], assets: [CLIP] }
  const talking = { example: 'talking', steps: [], blueprint: EXAMPLE_BLUEPRINTS.talking } as const
  const needs = (card: ProposalCard) => cardNeeds(card, library, talking).map(({ need }) => need)
  expect(needs(COPY)).toEqual(['clip'])
  expect(needs({ ...COPY, ...LINKED })).toEqual([])
})

test.each([
  ['takes no files', 'kinetic', ['Music']],
  ['takes photos', 'storybook', ['Photos', 'Music']],
  ['takes videos', 'lyric_motion', ['Own']],
] as const)('a card whose Recipe %s names only the Folders it uses', (_, example, names) => {
  const folders = [OWN, { ...OWN, id: 'photos', name: 'Photos' }, { ...OWN, id: 'music', name: 'Music' }]
  const assets = [
    CLIP,
    { ...CLIP, id: 'b', folderId: 'photos', type: 'image' },
    { ...CLIP, id: 'c', folderId: 'music', type: 'audio' },
  ] as const
  const card = { ...CARD, example, folders: folders.map(({ id, name }) => ({ id, name })) }
  expect(foldersUsed(card, { folders, assets }).map(({ name }) => name)).toEqual(names)
})

test('an accepted card asks for the Pipeline that the Member chose', () => {
  expect(pipelineFromProposal(CARD, 'clips')).toMatchObject({ autonomy: 'approve_first', madeFrom: 'clips' })
  const story = pipelineFromProposal({ ...CARD, format: 'story', example: 'story' }, 'clips')
  expect(story).toMatchObject({ autonomy: 'manual', recipe: { example: 'story' } })
  expect(story).not.toHaveProperty('madeFrom')
  const copy = pipelineFromProposal({ ...COPY, brief: 'Short lines', folders: TEN.slice(0, 1) })
  expect(copy).toMatchObject({ recipe: { copyFrom: 'l1' }, linkFolders: ['f0'], channelIds: ['c1'] })
  expect(copy).not.toHaveProperty('brief')
})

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
  expect(cardNeeds(card, library).map(({ need }) => need)).toEqual(['song'])
  expect(cardNeeds(card, library, null, dropped)).toEqual([])
  // Footage that lay there before is used where none came.
  expect(cardNeeds(card, library, null, dropped.slice(1))).toEqual([])
  expect(foldersUsed(card, library, dropped)).toEqual(card.folders)

  const { linkFolders = [], linkAssets = [] } = pipelineFromProposal(card, 'recipe', dropped)
  const links = [...linkFolders.map(folderId => ({ folderId })), ...linkAssets.map(assetId => ({ assetId }))]
  expect(lyricSongsOf(library, links)).toMatchObject({ ok: true, value: [{ song, lyrics, footage: [CLIP] }] })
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
  const needsIn = (files: typeof assets) =>
    cardNeeds(card, { folders: [OWN, { ...OWN, ...MUSIC }], assets: files }, null, [
      { ...tree, assetId: tree.id, folderName: MUSIC.name },
    ]).map(({ need }) => need)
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
