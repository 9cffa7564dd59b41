/*
 * Reads and writes Windows shortcut files through the shell's own link object. Both ways make an
 * empty link, reach its file interface to load or save, and its property store for the two ids
 * that the link interface lacks. Texts are read through `textOf`, which lends Windows a buffer. A
 * separate function gives this process its application id.
 */
import koffi from 'koffi'
import type { Shortcut } from '../runtime.ts'
import { type ComObject, withComObject } from './com-object.ts'
import { I_PROPERTY_STORE, readIds, writeIds } from './shortcut-ids.ts'

const SHELL_LINK = '{00021401-0000-0000-C000-000000000046}'
const I_SHELL_LINK = '{000214F9-0000-0000-C000-000000000046}'
const I_PERSIST_FILE = '{0000010B-0000-0000-C000-000000000046}'

/** Places of the methods in the tables of those interfaces. */
const LINK = {
  getPath: 3,
  getDescription: 6,
  setDescription: 7,
  getFolder: 8,
  setFolder: 9,
  getArguments: 10,
  setArguments: 11,
  getIcon: 16,
  setIcon: 17,
  setPath: 20,
}
const FILE = { load: 5, save: 6 }

const READ_AND_WRITE = 2
const RAW_PATH = 4
const LONGEST_TEXT = 2_048

const setProcessId = koffi
  .load('shell32.dll')
  .func('int32_t __stdcall SetCurrentProcessExplicitAppUserModelID(str16 id)')

/** Throws when there is none. */
export function readShortcut(path: string): Shortcut {
  return withComObject(SHELL_LINK, I_SHELL_LINK, link => {
    // The link is empty until the file is loaded, so this comes before the getters.
    link.withInterface(I_PERSIST_FILE, file => file.call(FILE.load, ['str16', 'uint32_t'], path, 0))
    // Filled by the same call that writes the icon's path, which is why the icon is read before
    // the result is put together.
    const iconIndex = [0]
    const icon = textOf((text, length) =>
      link.call(LINK.getIcon, ['void *', 'int', '_Out_ int *'], text, length, iconIndex),
    )
    return {
      target: textOf((text, length) =>
        link.call(LINK.getPath, ['void *', 'int', 'void *', 'uint32_t'], text, length, null, RAW_PATH),
      ),
      folder: linkText(link, LINK.getFolder),
      args: linkText(link, LINK.getArguments),
      description: linkText(link, LINK.getDescription),
      icon,
      iconIndex: iconIndex[0] ?? 0,
      ...link.withInterface(I_PROPERTY_STORE, readIds),
    }
  })
}

export function writeShortcut(path: string, how: 'create' | 'update', shortcut: Partial<Shortcut>): boolean {
  const { target, folder, args, description, icon, iconIndex = 0, applicationId, toastActivator } = shortcut
  withComObject(SHELL_LINK, I_SHELL_LINK, link => {
    // An undefined text is skipped and keeps what the link has; an empty one is set.
    const setText = (place: number, text: string | undefined) =>
      text === undefined || link.call(place, ['str16'], text)
    link.withInterface(I_PERSIST_FILE, file => {
      // An update starts from the saved shortcut, so fields not given survive. With "create" they
      // stay at the new link's defaults.
      if (how === 'update') file.call(FILE.load, ['str16', 'uint32_t'], path, READ_AND_WRITE)
      setText(LINK.setPath, target)
      setText(LINK.setFolder, folder)
      setText(LINK.setArguments, args)
      setText(LINK.setDescription, description)
      if (icon !== undefined) link.call(LINK.setIcon, ['str16', 'int'], icon, iconIndex)
      // The ids must be committed to the link before the save below, which is what puts everything
      // in the file.
      link.withInterface(I_PROPERTY_STORE, store => writeIds(store, { applicationId, toastActivator }))
      file.call(FILE.save, ['str16', 'int'], path, 1)
    })
  })
  // Failures of the calls above throw, so this function does not return false.
  return true
}

/** The taskbar groups this process's windows under the id, and its pop-ups carry the name of the shortcut that has it. */
export function setApplicationId(id: string): void {
  const result: number = setProcessId(id)
  // A negative result is a failure. `>>> 0` shows it in the usual unsigned form: -2147024809
  // becomes 0x80070057.
  if (result < 0) throw new Error(`Windows answered 0x${(result >>> 0).toString(16)}`)
}

function linkText(link: ComObject, place: number): string {
  return textOf((text, length) => link.call(place, ['void *', 'int'], text, length))
}

function textOf(write: (text: Buffer, length: number) => void): string {
  // Two bytes for each UTF-16 unit: 4,096 bytes for 2,048 units, the count Windows is given.
  const text = Buffer.alloc(LONGEST_TEXT * 2)
  write(text, LONGEST_TEXT)
  // The rest of the buffer is zeros, so the text ends at the first one. The `s` flag lets the cut
  // run over line breaks too.
  return text.toString('utf16le').replace(/\0.*$/s, '')
}
