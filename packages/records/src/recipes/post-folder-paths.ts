/** A step's id, which names its folder in the Post's folder. */
export const STEP_ID = /^[a-z][a-z0-9_-]*$/

/** Names that Windows keeps for devices, whatever ending they have. */
export const WINDOWS_DEVICE = /^(?:con|prn|aux|nul|com[1-9]|lpt[1-9])(?:\..*)?$/is

const FORBIDDEN_CHARACTER = /[\\:<>"|?*\u0000-\u001F]/

/** Whether every desktop file system can hold a file of this name. */
export function isPlainName(text: string): boolean {
  if (text === '' || text === '.' || text === '..') return false
  return !FORBIDDEN_CHARACTER.test(text) && !/[. ]$/.test(text) && !WINDOWS_DEVICE.test(text)
}

/** Whether a text is a path that stays inside the Post's folder. */
export function isPostFolderPath(text: string): boolean {
  return text.split('/').every(isPlainName)
}

export function isInFolder(path: string, folder: string): boolean {
  return path === folder || path.startsWith(`${folder}/`)
}
