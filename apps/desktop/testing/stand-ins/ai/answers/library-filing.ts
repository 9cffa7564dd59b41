/*
 * Files what was dropped into folders: it reads both lists out of the prompt and answers with JSON
 * text that gives each numbered file a folder and a short description. The words of a file's name
 * decide the folder first, and its type decides when they name none.
 */
import type { AssetType } from '@vellora/records/library/library.ts'
import type { AnswerKind } from './answer-kind.ts'

type DroppedFile = { readonly name: string; readonly type: AssetType }

/** The Folders that each type of file belongs in; the first is made when none of them is there. */
const HOMES: Readonly<Record<AssetType, readonly [string, ...string[]]>> = {
  image: ['Photos', 'Pictures', 'Images'],
  video: ['Clips', 'Footage', 'Video'],
  audio: ['Music', 'Songs', 'Audio'],
  font: ['Brand'],
  document: ['Texts', 'Documents'],
}
const CALLED: Readonly<Record<AssetType, string>> = {
  image: 'A picture',
  video: 'A clip',
  audio: 'A track',
  font: 'A font',
  document: 'A text',
}
/** A file name that a camera gave, which says nothing about the picture. */
const CAMERA_NAME = /^(?:img|dsc|mov|vid|pxl)?[\d ]*$/i

export const LIBRARY_FILING: AnswerKind = {
  name: 'library filing',
  fits: ({ prompt, schema }) =>
    !schema && prompt.startsWith("Files were just dropped into a Page's Library."),
  answer({ prompt }) {
    const folders = Array.from(prompt.matchAll(/^- ("(?:[^"\\]|\\.)*")/gm), ([, path = '']): string =>
      JSON.parse(path),
    )
    const files = Array.from(prompt.matchAll(/^(\d+)\. (\{.*\})$/gm), ([, number, json = '']) => {
      const { name, type }: DroppedFile = JSON.parse(json)
      const words = name
        .replace(/\.\w+$/, '')
        .replace(/[_-]+/g, ' ')
        .trim()
      // `IMG_2041.jpg` becomes "IMG 2041", a camera's name, and gets no description;
      // `rye-loaf.jpg` gives: A picture called "rye loaf".
      const description = CAMERA_NAME.test(words) ? '' : `${CALLED[type]} called "${words}".`
      return { n: Number(number), folder: folderFor(words, type, folders), description }
    })
    return JSON.stringify({ files })
  },
}

function folderFor(words: string, type: AssetType, folders: readonly string[]): string {
  if (/\blogo\b/i.test(words)) return 'Brand'
  const nameOf = (path: string) => path.slice(path.lastIndexOf('/') + 1)
  // The spaces around both sides make whole words match, and the last folder that is named wins.
  // After that the order of the listed folders decides, not that of `HOMES`.
  return (
    folders.findLast(path => ` ${words} `.toLowerCase().includes(` ${nameOf(path).toLowerCase()} `)) ??
    folders.find(path => HOMES[type].includes(nameOf(path))) ??
    HOMES[type][0]
  )
}
