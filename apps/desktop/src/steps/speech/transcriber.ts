import { homedir } from 'node:os'
import { join } from 'node:path'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { isFile } from '../../files/is-file.ts'
import type { AppPlace } from '../../programs/shipped-folders.ts'

/** The HyperFrames command line, which hears voices and renders pages: the copy that ships, or another one. */
export type TranscriberProgram =
  | { readonly file: string; readonly own: true; readonly folder: string }
  | { readonly file: string; readonly own: false }

export const TRANSCRIBER_HEARS: readonly string[] =
  'bg cs da de el en es et fi fr hr hu it lt lv mt nl pl pt ro ru sk sl sv uk'.split(' ')

const OVERRIDE_VARIABLE = 'VELLORA_HYPERFRAMES'
const ENTRY_SCRIPT = join('node_modules', 'hyperframes', 'bin', 'hyperframes.mjs')

let place: { readonly folder?: string; readonly home?: string } = {}

export function transcriberFolder({ isPackaged, resourcesPath, appPath }: AppPlace): string {
  return join(isPackaged ? resourcesPath : appPath, 'transcriber')
}

export function useTranscriberFolder(folder: string | undefined, home?: string): void {
  place = { folder, home }
}

/** Where the transcriber keeps its models. */
export function transcriberHome(): string {
  return place.home ?? homedir()
}

/** The home that this process was given, if any. */
export function givenTranscriberHome(): string | undefined {
  return place.home
}

export function transcriberProgram(): TranscriberProgram {
  const named = process.env[OVERRIDE_VARIABLE]
  if (named) {
    if (isFile(named)) return { file: named, own: false }
    throw new PermanentStepFailure('The transcriber this computer was set to use is not there.')
  }
  const { folder } = place
  if (folder !== undefined && isFile(join(folder, ENTRY_SCRIPT))) {
    return { file: join(folder, ENTRY_SCRIPT), own: true, folder }
  }
  throw new PermanentStepFailure(
    "Vellora's built-in transcriber is missing from this computer, so it cannot hear the voice. Installing Vellora again puts it back.",
  )
}

/** The English name of a language, or its code when it has none. */
export function languageName(code: string): string {
  return new Intl.DisplayNames('en', { type: 'language' }).of(code) ?? code
}
