import { by, oneOf, type Read, readerOf, textUpTo, wholeList } from '../core/shape.ts'
import { isStepText } from '../making/paid/tool-pause.ts'

export const TRIAL_MADE_FILES_MAX = 50

const PATH_MAX = 300

const readMadeFile = readerOf({
  step: by(readerOf({ id: isStepText, name: isStepText })),
  kind: oneOf(['voice', 'page', 'file']),
  path: textUpTo(PATH_MAX),
})

/** A file that a step of the test Post wrote. */
export type TrialMadeFile = Read<typeof readMadeFile>
export type TrialMadeKind = TrialMadeFile['kind']

export function readTrialMadeFiles(value: unknown): readonly TrialMadeFile[] | undefined {
  return wholeList(value, readMadeFile, TRIAL_MADE_FILES_MAX)
}

export function trialMadeKindOf(path: string): TrialMadeKind {
  if (/\.(?:mp3|wav|m4a|ogg|flac)$/i.test(path)) return 'voice'
  return /\.html?$/i.test(path) ? 'page' : 'file'
}
