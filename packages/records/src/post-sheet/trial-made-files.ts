import { fieldsOf, isOneOf, isTextUpTo } from '../core/parsed.ts'
import { isStepText } from '../making/paid/tool-pause.ts'

export const TRIAL_MADE_FILES_MAX = 50

const PATH_MAX = 300

const TRIAL_MADE_KINDS = ['voice', 'page', 'file'] as const

export type TrialMadeKind = (typeof TRIAL_MADE_KINDS)[number]

/** A file that a step of the test Post wrote. */
export type TrialMadeFile = {
  readonly step: { readonly id: string; readonly name: string }
  readonly kind: TrialMadeKind
  readonly path: string
}

export function readTrialMadeFiles(value: unknown): readonly TrialMadeFile[] | null {
  if (!Array.isArray(value) || value.length > TRIAL_MADE_FILES_MAX) return null
  const files = Array.from(value, readMadeFile).filter(file => file !== undefined)
  return files.length === value.length ? files : null
}

export function trialMadeKindOf(path: string): TrialMadeKind {
  if (/\.(?:mp3|wav|m4a|ogg|flac)$/i.test(path)) return 'voice'
  return /\.html?$/i.test(path) ? 'page' : 'file'
}

function readMadeFile(value: unknown): TrialMadeFile | undefined {
  const { step, kind, path } = fieldsOf(value)
  const { id, name } = fieldsOf(step)
  if (!isStepText(id) || !isStepText(name) || !isOneOf(TRIAL_MADE_KINDS, kind)) return undefined
  return isTextUpTo(path, PATH_MAX) ? { step: { id, name }, kind, path } : undefined
}
