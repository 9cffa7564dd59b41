import { fieldsOf, isRecord, isText, recordsIn } from '../../core/parsed.ts'
import {
  readUploadedChoice,
  UPLOADED_FOLDERS,
  type UploadedChoice,
} from '../../footage/uploaded/uploaded-video.ts'

/** What the Maker of a Post that is made by hand decided about it: the Post's file "manual.json". */
export type ManualRecord = {
  /** The steps that were OK'd, in that order. */
  readonly oked: readonly string[]
  /** What the Maker asked to have changed, the oldest first. */
  readonly changes: readonly ManualChange[]
  /** The Model and effort of this Post's AI steps, in place of the Pipeline's. */
  readonly choice?: { readonly model: string; readonly effort: string }
  /** A finished video in place of the Pipeline's steps. */
  readonly uploaded?: UploadedChoice
}

export type ManualChange = { readonly step: string; readonly note: string }

export const MANUAL_CHANGES_KEPT = 200
export const EMPTY_MANUAL_RECORD: ManualRecord = { oked: [], changes: [] }

/** Reads what the file holds, without what is damaged in it. */
export function parseManualRecord(value: unknown): ManualRecord {
  const { oked, changes, choice, uploaded } = fieldsOf(value)
  const { model, effort } = fieldsOf(choice)
  const video = readUploadedChoice(uploaded)
  return {
    oked: Array.isArray(oked) ? [...new Set(oked.filter(isText))] : [],
    changes: recordsIn(changes)
      .flatMap(({ step, note }) => (isText(step) && isText(note) ? [{ step, note }] : []))
      .slice(-MANUAL_CHANGES_KEPT),
    ...(isText(model) && isText(effort) && { choice: { model, effort } }),
    ...(video && { uploaded: video }),
  }
}

/** Whether so much of the file is lost that the Maker has to be told. */
export function manualRecordDamaged(value: unknown): boolean {
  return !isRecord(value) || (value.uploaded !== undefined && !readUploadedChoice(value.uploaded))
}

export function okStep(record: ManualRecord, step: string): ManualRecord {
  return record.oked.includes(step) ? record : { ...record, oked: [...record.oked, step] }
}

/** Takes back the OK of the step at a place among the listed steps, and of all that come after it. */
export function forgetOkedFrom(record: ManualRecord, listed: readonly string[], place: number): ManualRecord {
  return withoutOked(record, listed.slice(place))
}

export function addChange(record: ManualRecord, { step, note }: ManualChange): ManualRecord {
  return { ...record, changes: [...record.changes, { step, note }].slice(-MANUAL_CHANGES_KEPT) }
}

/** Takes a finished video; what was said about an earlier one is forgotten with the steps that it went through. */
export function chooseUploadedVideo(
  record: ManualRecord,
  { source, name }: UploadedChoice,
  videoSteps: readonly string[],
): ManualRecord {
  return { ...withoutSteps(record, videoSteps), uploaded: { source, name } }
}

/** Goes back from an uploaded video to the Pipeline's steps, as they were left. */
export function backToSteps(record: ManualRecord): ManualRecord {
  const { uploaded: _, ...own } = withoutSteps(record, UPLOADED_FOLDERS)
  return own
}

function withoutSteps(record: ManualRecord, steps: readonly string[]): ManualRecord {
  const changes = record.changes.filter(({ step }) => !steps.includes(step))
  return { ...withoutOked(record, steps), changes }
}

function withoutOked(record: ManualRecord, steps: readonly string[]): ManualRecord {
  return { ...record, oked: record.oked.filter(step => !steps.includes(step)) }
}
