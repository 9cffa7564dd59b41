/*
 * Runs the Library's rules on small made-up answers: naming a new Folder, building the tree,
 * reading an answer, finding which Pipelines use an Asset, and naming and saving plates. FOLDERS
 * goes into BODY, and `library()` passes BODY through `readLibraryView`, so the tests of use and
 * of plates work on read values, not raw ones. Ids double as names, which lets the expected paths
 * be read straight from the fixtures.
 */
import { expect, test } from 'vitest'
import { checkNewFolder, type LibraryFolder } from './library.ts'
import { assetEditProblemText } from './library-edit.ts'
import { plateAssetName, platesToSave } from './library-plates.ts'
import { folderAndInside, folderPathName, folderTreeRows } from './library-tree.ts'
import { usedByAsset } from './library-use.ts'
import { readLibraryView } from './library-view.ts'
import { readLinksToSave } from './pipeline-assets.ts'

const POST = { id: 'post1', title: 'Rye' }

/**
 * A top Folder gets no `parentId` key at all, since the spread adds it only for a non-empty id.
 */
function folder(id: string, parentId?: string, more: Partial<LibraryFolder> = {}): LibraryFolder {
  return { id, pageId: 'p1', name: id, isBrand: false, ...(parentId && { parentId }), ...more }
}

function asset(id: string, folderId: string, more: object = {}) {
  return { id, pageId: 'p1', folderId, name: id, type: 'image', size: 5, ...more }
}

/**
 * Three levels deep, with the Brand last, so that the tree test shows it being moved to the front.
 */
const FOLDERS = [
  folder('video'),
  folder('cuts', 'video'),
  folder('short', 'cuts'),
  folder('Plates'),
  folder('brand', undefined, { isBrand: true }),
]
/**
 * The Asset `lost` lies in a Folder that is not listed, and the answer still reads. More bytes are
 * used than allowed, and that reads too.
 */
const BODY = {
  folders: FOLDERS,
  assets: [
    asset('logo', 'brand'),
    asset('clip', 'short'),
    asset('lost', 'gone'),
    asset('plate', 'Plates', { name: 'Rye, 1.png', savedFromPost: 'post1' }),
  ],
  pipelines: [
    { id: 'near', name: 'Near', linked: [{ folderId: 'video' }, { folderId: 'cuts' }] },
    { id: 'out', name: 'Out', linked: [{ folderId: 'video' }, { leftOutAssetId: 'clip' }] },
    { id: 'itself', name: 'Itself', linked: [{ leftOutAssetId: 'clip' }, { assetId: 'clip' }] },
  ],
  usedBytes: 7,
  maxBytes: 5,
  graceEnds: 'soon',
  timeZone: 'UTC',
}

/**
 * `more` replaces whole top-level fields of BODY. An answer that does not read throws its
 * problems, so a broken fixture is not mistaken for an empty Library.
 */
function library(more: object = {}) {
  const read = readLibraryView({ ...BODY, ...more }, 'p1')
  if (!read.ok) throw new Error(read.problems.join(' '))
  return read.value
}

// Sixty characters are the most that pass. The name with a slash is 63 long but has one fault,
// because `nameProblem` stops at the first; faults of different fields are listed together.
test.each([
  [{ name: ' Cuts ', parentId: null }, []],
  [{ name: 'x'.repeat(60) }, []],
  [{ name: ' ', parentId: '' }, ['name required', 'parentId invalid']],
  [{ name: `a/b${'x'.repeat(60)}` }, ['name characters']],
  [{ name: 'x'.repeat(61), parentId: 'video' }, ['name too_long']],
])('the new Folder %j has the faults %j', (typed, faults) => {
  const check = checkNewFolder(typed)
  expect(check.ok ? [] : check.problems.map(({ field, rule }) => `${field} ${rule}`)).toEqual(faults)
})

test('the tree starts with the Brand folder, and Folders inside each other end it', () => {
  // `lost` has an unknown parent and moves to the top, while `a` and `b`, each inside the other,
  // get no row.
  const rows = folderTreeRows([...FOLDERS, folder('lost', 'gone'), folder('a', 'b'), folder('b', 'a')])
  expect(rows.map(({ folder: { id }, depth }) => `${depth} ${id}`)).toEqual([
    '0 brand',
    '0 video',
    '1 cuts',
    '2 short',
    '0 Plates',
    '0 lost',
  ])
  expect(folderPathName(FOLDERS, 'short')).toBe('video/cuts/short')
  // The way up from `a` reaches `b` and ends there, as the next parent would be `a` again.
  expect(folderPathName([folder('a', 'b'), folder('b', 'a')], 'a')).toBe('b/a')
  expect([...folderAndInside(FOLDERS, 'video')]).toEqual(['video', 'cuts', 'short'])
})

test('an answer names everything in it that is not of this Page', () => {
  // `b` is its own parent and is named by its place, 2; `a`, which lies in `b`, is named by its
  // id.
  const folders = [folder('a', 'b'), folder('b', 'b')]
  const assets = [
    asset('big', 'a', { size: 100 * 1024 ** 3 + 1 }),
    asset('full', 'a', { size: 100 * 1024 ** 3 }),
  ]
  // An `assetId` of null beside a good `folderId` spoils the link, just as having neither does.
  const linked = [{ folderId: 'a', assetId: null }, {}]
  const read = readLibraryView({ folders, assets, pipelines: [{ id: 'l', name: 'L', linked }] }, 'p1')
  expect(read).toEqual({
    ok: false,
    problems: [
      "Folder 2 in the Library's answer is not one of this Page's Folders.",
      "Folder a in the Library's answer is not one of this Page's Folders.",
      "Asset 1 in the Library's answer is not one of this Page's Assets.",
      "A link of Pipeline 1 in the Library's answer is neither a Folder nor an Asset.",
      "A link of Pipeline 1 in the Library's answer is neither a Folder nor an Asset.",
    ],
  })
  expect(library().room).toEqual({ usedBytes: 7, maxBytes: 5 })
  // Without a limit there is no room to show, but the rest of the answer still reads.
  expect(library({ maxBytes: undefined }).room).toBeUndefined()
})

test('an Asset is used through the nearest linked Folder, or by itself', () => {
  const use = (assetId: string) => usedByAsset(library(), library().pipelines, assetId)
  // `clip` lies in video/cuts/short. `near` links both video and cuts, and cuts is nearer; `out`
  // leaves the clip out; `itself` does too, but its direct link wins.
  expect(use('clip')).toEqual({
    everyPipeline: false,
    pipelines: [
      { id: 'near', name: 'Near', via: 'cuts' },
      { id: 'itself', name: 'Itself', via: null },
    ],
  })
  expect(use('logo')).toEqual({ everyPipeline: true })
  expect(use('lost')).toEqual({ everyPipeline: false, pipelines: [] })
})

// A Folder and an Asset with the same id stay apart, because `keyOf` puts the kind before the id.
// One bad link refuses the whole list. The 201 equal links would shrink to one, but the length is
// checked first.
test.each([
  [
    [{ folderId: 'a' }, { assetId: 'a' }, { folderId: 'a' }],
    [{ folderId: 'a' }, { assetId: 'a' }],
  ],
  [[{ folderId: 'a' }, { folderId: '../a' }], null],
  [Array(201).fill({ folderId: 'a' }), null],
])('chosen links are saved once each, or not at all', (typed, links) => {
  expect(readLinksToSave(typed)).toEqual(links)
})

test("a plate's name fits the Library and cuts no character in half", () => {
  expect(plateAssetName(' Rye\n/bread ', '1.png')).toBe('Rye bread, 1.png')
  expect(plateAssetName('', '1.png')).toBe('1.png')
  // The file name takes 198 of the 200 characters, so the title is dropped instead of the file
  // name being cut.
  expect(plateAssetName('Rye', `${'x'.repeat(194)}.png`)).toBe(`${'x'.repeat(194)}.png`)
  // Each emoji is two UTF-16 units. The leading `a` shifts them by one, so a cut at a fixed length
  // would split a pair in one of the two titles.
  for (const title of ['🍞'.repeat(150), `a${'🍞'.repeat(150)}`]) {
    const name = plateAssetName(title, '1.png')
    expect(name.isWellFormed()).toBe(true)
    expect(name.length).toBeGreaterThan(197)
    expect(name.length).toBeLessThanOrEqual(200)
  }
  expect(plateAssetName('', `${'🍞'.repeat(110)}1.png`).isWellFormed()).toBe(true)
})

test('a plate is saved unless the Library has it from the same Post', () => {
  const plates = [
    { fileName: '1.png', size: 5 },
    { fileName: '2.png', size: 5 },
    { fileName: '1.PNG', size: 0 },
    { fileName: 'notes.txt', size: 5 },
  ]
  // Post `post1` already has "Rye, 1.png" in the Library. For `post2` the same name does not
  // count, as it was saved from another Post. The empty file and the text file are offered to
  // neither.
  const names = (post: typeof POST) => platesToSave(library(), post, plates).map(({ name }) => name)
  expect(names(POST)).toEqual(['Rye, 2.png'])
  expect(names({ ...POST, id: 'post2' })).toEqual(['Rye, 1.png', 'Rye, 2.png'])
})

test('a refused change of an Asset is worded, whatever the rule', () => {
  const text = (field: string, rule: string) => assetEditProblemText({ field, rule })
  expect(text('name', 'too_long')).toBe("An Asset's name can be at most 200 characters.")
  // `constructor` is a name that plain objects inherit, so a careless lookup would find something
  // there instead of falling back to the general sentence.
  expect(text('name', 'constructor')).toBe('That is not something Vellora can do with an Asset.')
  expect(text('folderId', 'same_page')).toBe('Pick another Page to copy it to.')
})
