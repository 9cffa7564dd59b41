import { HEBREW } from '@vellora/hebrew/he.ts'
import { addWords, spokenIn } from '@vellora/records/core/words.ts'
import { translated as problemWords } from '@vellora/records/making/failure-words.ts'
import { expect, test } from 'vitest'
import { libraryOf } from '../library/fixtures/library-of.ts'
import { itemCountWords, uniqueCopyName } from './library.ts'
import { admitDrop } from './library-drops.ts'
import { folderAssetCounts, libraryFolderView } from './library-listing.ts'
import { usedByFolder } from './library-used-by.ts'

const { view } = libraryOf(
  'Brand/logo.png',
  'Spring/Crème 10.png',
  'Spring/crème 2.mp4',
  'Spring/Day/rye.png',
  'Music/song.mp3',
)

test.each([
  [undefined, '  \u200FCREME   spring ', undefined, 'name', ['crème 2.mp4', 'Crème 10.png']],
  ['Spring', 'spring', undefined, 'name', []],
  ['Spring', '', 'image', 'oldest', ['Crème 10.png']],
  ['Spring', '', 'audio', 'folder', ['crème 2.mp4', 'Crème 10.png']],
  [undefined, 'png', undefined, 'folder', ['logo.png', 'rye.png', 'Crème 10.png']],
] as const)('in %s, "%s" of type %s by %s lists %j', (folderId, query, type, sort, names) => {
  expect(libraryFolderView(view, folderId, { query, type }, sort).assets.map(({ name }) => name)).toEqual(
    names,
  )
})

test("a Folder's count takes in the Folders below it", () => {
  expect(Object.fromEntries(folderAssetCounts(view))).toEqual({
    Brand: 1,
    Spring: 3,
    'Spring/Day': 1,
    Music: 1,
  })
})

test('thousands are parted in every count', () => {
  expect(itemCountWords(3021, 1200)).toBe('3,021 Assets and 1,200 Folders')
})

test.each([
  ['.env', 20, '.env (copy)'],
  ['abcdefgh.jpg', 14, 'abc (copy).jpg'],
  ['ab🥐efgh.jpg', 14, 'ab (copy).jpg'],
  ['abcdefgh.jpg', 5, 'a (copy).jpg'],
])('a copy of %s within %i characters is %s', (name, max, copy) => {
  expect(uniqueCopyName(name, new Set([name]), { keepEnding: true, copyWord: 'copy', max })).toBe(copy)
})

test('a Folder is used by whoever links it, one above it, or anything inside it', () => {
  const pipelines = [
    { id: 'above', name: '', linked: [{ folderId: 'Spring' }] },
    { id: 'inside', name: '', linked: [{ assetId: 'Spring/Day/rye.png' }] },
    { id: 'beside', name: '', linked: [{ assetId: 'Spring/crème 2.mp4' }] },
  ]
  expect(usedByFolder({ ...view, pipelines }, 'Spring/Day')).toMatchObject({
    pipelines: [
      { id: 'above', via: 'Spring' },
      { id: 'inside', via: null },
    ],
  })
  expect(usedByFolder(view, 'Brand')).toEqual({ everyPipeline: true })
})

test.each([
  ['viewer', ['/a'], false, "You're a Viewer"],
  ['editor', ['/a'], true, 'over its storage'],
  ['editor', [''], false, 'not a file on this Computer'],
] as const)('as %s, a drop of %j (over its storage: %s) is refused', (access, paths, isOver, words) => {
  expect(admitDrop({ access, name: 'Bakery' }, paths, isOver)).toEqual({
    ok: false,
    problems: [expect.stringContaining(words)],
  })
})

test.each([
  'The file "1" is empty, and the Library holds no empty file.',
  'The Library is over its storage: it holds 2 and the Plan has 1. Vellora did not file the files. Delete files you no longer need from it.',
  'macOS is not letting Vellora read your Desktop folder. Allow it in System Settings, Privacy & Security, Files and Folders. Nothing was filed.',
  "Vellora could not reach the online service to add 1 to the Library. Check this computer's internet connection, then try again.",
])("the main process's problem is told wholly in Hebrew: %s", problem => {
  addWords('he', HEBREW)
  expect(spokenIn('he', () => problemWords(problem)).replace(/Vellora|macOS/g, '')).not.toMatch(/[a-z]/i)
})
