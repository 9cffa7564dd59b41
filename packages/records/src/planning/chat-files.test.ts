import { expect, test } from 'vitest'
import { assetTypeOfFileName } from '../library/asset-file-types.ts'
import { chatFilesLine, droppedFiles, droppedFolders, readChatFiles } from './chat-files.ts'

const FILE = { assetId: 'a', name: 'a "b".png', type: 'image', folderId: 'f', folderName: 'Shots' } as const

test('the files of a message read whole or not at all', () => {
  expect(readChatFiles([FILE, { ...FILE, name: 'again' }])).toEqual([FILE])
  expect(readChatFiles([FILE, { ...FILE, assetId: 'b', folderName: ' ' }])).toBeUndefined()
})

test('the agent is told of the files, and the Folders but the Brand are used', () => {
  const brand = { ...FILE, folderId: 'b', folderName: 'BRAND' }
  expect(chatFilesLine([FILE, brand])).toContain(
    ' 2 files into the chat, now in the Library: "a \\"b\\".png" (picture) in the Folder "Shots"; ',
  )
  expect(droppedFolders([{ files: [brand, FILE] }, {}, { files: [FILE] }])).toEqual([
    { id: 'f', name: 'Shots' },
  ])
})

test("a song that comes after a Pipeline was made takes the earlier one's place, with what came along", () => {
  const message = (...names: readonly string[]) => ({
    files: names.map(name => ({ ...FILE, assetId: name, name, type: assetTypeOfFileName(name) })),
  })
  const card = (kind: string) => ({ plan: { proposals: [{ decision: { kind } }] } })
  const first = message('Bird.mp3', 'Bird.txt', 'Us.mp4')
  const namesOf = (...messages: Parameters<typeof droppedFiles>[0]) =>
    droppedFiles(messages).map(({ name }) => name)
  expect(namesOf(first, card('accepted'), message('Tree.mp3', 'Tree.txt'))).toEqual([
    'Us.mp4',
    'Tree.mp3',
    'Tree.txt',
  ])
  const all = ['Bird.mp3', 'Bird.txt', 'Us.mp4', 'Tree.txt']
  expect(namesOf(first, card('accepted'), message('Tree.txt'))).toEqual(all)
  expect(namesOf(first, card('dropped'), message('Tree.txt'))).toEqual(all)
})
