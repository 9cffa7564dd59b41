import { expect, test } from 'vitest'
import { assetTypeOfFileName, fittingAssetName } from './asset-file-types.ts'
import { checkDroppedPaths, dropOverRoomProblem, droppedFileProblem } from './dropped-files.ts'
import { checkUndoFiling, describeFiling } from './filing-outcome.ts'
import { libraryFilingPrompt, planFiling } from './filing-plan.ts'
import type { LibraryFolder } from './library.ts'

const GIB = 1024 ** 3

test.each([
  ['Beach.JPG', 'image'],
  ['clip.mov.gz', 'document'],
  ['clip.mp4 ', 'document'],
  ['mp4', 'document'],
  ['Sans.woff2', 'font'],
  ['camcorder.MTS', 'video'],
])('%j is filed as %s', (name, type) => {
  expect(assetTypeOfFileName(name)).toBe(type)
})

test.each([
  ['Oven.mp4', 'video', '', 'Oven.mp4'],
  ['Oven.mp4.exe', 'video', '', 'Oven.mp4.exe.mp4'],
  ['Oven 1.5', 'video', 'Oven.mov', 'Oven 1.5.mov'],
  ['Beach morning', 'image', 'Beach.png', 'Beach morning.png'],
  ['Beach morning', 'image', '', 'Beach morning.jpg'],
  ['Prices.pdf', 'document', '', 'Prices.pdf'],
] as const)('%j, a %s that was %j, is called %j', (name, type, before, fitting) => {
  expect(fittingAssetName(name, type, before)).toBe(fitting)
})

test.each([
  [{ size: 100 * GIB }, undefined],
  [{ size: 100 * GIB + 1 }, /too big to add \(100 GB\)/],
  [{ size: 0 }, /is empty/],
  [{ size: 0, isFile: false }, /only ordinary files/],
  [{ name: 'a'.repeat(200) }, undefined],
  [{ name: 'a'.repeat(201) }, /more than 200 characters/],
  [{ name: 'a\u200Db' }, undefined],
  [{ name: 'a\u200Bb' }, /shows nothing/],
])('the dropped file %j is refused with %s', (file, sentence) => {
  const problem = droppedFileProblem({ name: 'a.png', isFile: true, size: 1, ...file })
  if (sentence) expect(problem).toMatch(sentence)
  else expect(problem).toBeUndefined()
})

test('a drop has to fit into what is left, and nothing is left of a Library that is over its storage', () => {
  expect(dropOverRoomProblem({ usedBytes: 10, maxBytes: 15 }, 5)).toBeUndefined()
  expect(dropOverRoomProblem({ usedBytes: 10, maxBytes: null }, 5 * GIB)).toBeUndefined()
  expect(dropOverRoomProblem({ usedBytes: 20, maxBytes: 15 }, 5)).toMatch(/come to 5 B, .* has 0 B of/)
})

test.each([
  [['/a', '/b'], undefined],
  [[], 'No file was dropped.'],
  [['/a', '/b\0.png'], 'Vellora could not tell which files were dropped.'],
  [new Array(2), 'Vellora could not tell which files were dropped.'],
  [new Array(20_001).fill('/a'), expect.stringMatching(/^That was 20,001 files and folders/)],
])('dropped paths are checked (%#)', (paths, problem) => {
  const check = checkDroppedPaths(paths)
  expect(check).toEqual(problem ? { ok: false, problems: [problem] } : { ok: true, value: paths })
})

function folder(id: string, name: string, parentId?: string): LibraryFolder {
  return { id, pageId: 'p1', name, isBrand: id === 'brand', ...(parentId && { parentId }) }
}

const FOLDERS = [
  folder('brand', 'Brand'),
  folder('songs', 'Songs'),
  folder('you', 'For you', 'songs'),
  folder('holiday', 'Holiday'),
]

function entries(...folders: readonly (string | undefined)[]) {
  const files = folders.map((name, place) => ({
    n: place + 1,
    folder: name,
    description: ` About\n${place} `,
  }))
  return JSON.stringify({ files })
}

test.each([
  ['songs/for you', undefined, { id: 'you' }],
  ['Trips/2024', undefined, { newPath: ['Trips 2024'] }],
  [undefined, undefined, { id: 'brand' }],
  ['Songs', ['Holiday', 'Day\t1'], { newPath: ['Holiday', 'Day 1'] }],
  ['Songs', ['holiday'], { id: 'holiday' }],
  ['Songs', ['a', 'b', '\u200B', 'c', 'd', 'e', 'f'], { newPath: ['a', 'b', 'c', 'd', 'e'] }],
  ['Songs', ['brand', 'a'], { id: 'songs' }],
])('a font answered %j that lay in %j goes to %j', (answer, kept, expected) => {
  const plan = planFiling(FOLDERS, [{ type: 'font' }, { type: 'image' }], entries(answer, 'Songs'), [kept])
  expect(plan?.placements[0]?.folder).toEqual(expected)
})

test('one new Folder is made for names that differ only in case', () => {
  const files = [{ type: 'image' }, { type: 'image' }, { type: 'document' }] as const
  const reply = `Here you are: ${entries('Travel Photos', 'travel  photos')} Anything else?`
  expect(planFiling(FOLDERS, files, reply)).toEqual({
    newFolders: ['Travel Photos', 'Documents'],
    placements: [
      { folder: { newPath: ['Travel Photos'] }, description: 'About 0' },
      { folder: { newPath: ['Travel Photos'] }, description: 'About 1' },
      { folder: { newPath: ['Documents'] }, description: '' },
    ],
  })
})

test('a reply that answers no file of the turn gives no plan', () => {
  for (const reply of ['', 'I filed them.', '{"files":[{"n":2,"folder":"Songs"}]}', '{"files":[{"n":1}]}']) {
    expect(planFiling(FOLDERS, [{ type: 'image' }], reply)).toBeUndefined()
  }
})

test('the AI is shown each Folder with a few of its Assets', () => {
  const assets = ['a', 'b', '"c"\n', 'd'].map(name => ({ folderId: 'you', name }))
  const prompt = libraryFilingPrompt({ folders: FOLDERS, assets }, [
    { name: 'x.png', type: 'image', size: 2048 },
  ])
  expect(prompt).toContain(
    '\n- "Songs", empty\n- "Songs/For you", holding for example "a", "b", "\\"c\\"\\n"\n',
  )
  expect(prompt).toContain('\n1. {"name":"x.png","type":"image","size":"2 KB"}\n')
})

const MUSIC = { folderName: 'Music', newFolder: false }
const POSTERS = { folderName: 'Posters', newFolder: true }
const EMPTY = { problem: 'It is empty.' }
const unreadable = (count: number) =>
  Array.from({ length: count }, (_, at) => ({
    ...MUSIC,
    name: `${at + 1}.avif`,
    isUnreadable: true as const,
  }))

test.each([
  [{ filed: [], notFiled: [EMPTY] }, 'It is empty.'],
  [{ filed: [], notFiled: [EMPTY, EMPTY] }, 'Nothing was filed. It is empty.'],
  [
    { filed: [MUSIC, POSTERS, MUSIC], notFiled: [EMPTY, EMPTY] },
    'The agent filed 3 Assets into Music and Posters (new Folder). 2 items were not filed. It is empty.',
  ],
  [{ filed: [MUSIC], notFiled: [] }, 'The agent filed 1 Asset into Music.'],
  [
    { filed: [POSTERS, { ...POSTERS, name: 'Oven.heic', isUnreadable: true as const }], notFiled: [] },
    'The agent filed 2 Assets into Posters (new Folder). Vellora can\'t open "Oven.heic", so no Post will show it. Add it as a JPEG or a PNG.',
  ],
  [
    { filed: [MUSIC, ...unreadable(2)], notFiled: [] },
    "The agent filed 3 Assets into Music. Vellora can't open 1.avif and 2.avif, so no Post will show them. Add them as JPEG or PNG.",
  ],
  [
    { filed: unreadable(7), notFiled: [] },
    "The agent filed 7 Assets into Music. Vellora can't open 1.avif, 2.avif, 3.avif, 4.avif, 5.avif and 2 more, so no Post will show them. Add them as JPEG or PNG.",
  ],
  [
    { filed: [{ ...MUSIC, name: 'Oven.mp4', isCutOff: true as const }], notFiled: [] },
    "The agent filed 1 Asset into Music. Vellora can't play Oven.mp4 to its end: it may not have been copied whole. Copy it again, and add it again.",
  ],
  [{ filed: [], notFiled: [EMPTY], cancelled: true }, 'Upload cancelled. Nothing was added.'],
  [
    { filed: [MUSIC], notFiled: [], cancelled: true },
    'Upload cancelled, but Vellora could not take back the 1 file already added. Press Undo to try again.',
  ],
])('a filing is summed up (%#)', (outcome, text) => {
  expect(describeFiling(outcome)).toEqual({ text, canUndo: outcome.filed.length > 0 })
})

const IDS = Array.from({ length: 51 }, (_, place) => `a${place}`)

test.each([
  [{ assetIds: IDS }, ['assetIds too_long']],
  [{ assetIds: [...IDS.slice(1), 'a1'] }, []],
  [{}, ['assetIds required']],
  [{ folderIds: ['a/b'] }, ['folderIds invalid']],
])('an Undo request is checked (%#)', (typed, faults) => {
  const check = checkUndoFiling(typed)
  expect(check.ok ? [] : check.problems.map(({ field, rule }) => `${field} ${rule}`)).toEqual(faults)
})
