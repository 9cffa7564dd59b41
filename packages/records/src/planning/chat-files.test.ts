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

test("a song that comes after a card was decided takes the earlier one's place, with what came along", () => {
  const message = (...names: readonly string[]) => ({
    files: names.map(name => ({
      ...FILE,
      assetId: name,
      name,
      type: assetTypeOfFileName(name),
      folderId: names.join(),
    })),
  })
  const card = (decision?: object) => ({ plan: { proposals: [{ decision }] } })
  const first = message('Bird.mp3', 'Bird.txt', 'Us.mp4')
  const namesOf = (...messages: Parameters<typeof droppedFiles>[0]) =>
    droppedFiles(messages)
      .map(({ name }) => name)
      .join()
  const tree = message('Tree.mp3', 'Tree.txt')
  const dropped = card({ kind: 'dropped' })
  expect(namesOf(first, dropped, tree, dropped, {})).toBe('Us.mp4,Tree.mp3,Tree.txt')
  expect(namesOf(first, dropped, message('Tree.txt'))).toBe('Bird.mp3,Bird.txt,Us.mp4,Tree.txt')
  expect(namesOf(message('We.mp4'), dropped, first)).toBe('We.mp4,Bird.mp3,Bird.txt,Us.mp4')
  expect(namesOf(first, card(), tree)).toBe('Bird.mp3,Bird.txt,Us.mp4,Tree.mp3,Tree.txt')
  expect(droppedFolders([message('Bird.mp3', 'Bird.txt'), dropped, tree])).toHaveLength(1)

  const logo = message('Logo.png', 'Bird.mp3')
  expect(namesOf(logo, dropped, message('Shop.png', 'Tree.mp3'))).toBe('Logo.png,Shop.png,Tree.mp3')
})
