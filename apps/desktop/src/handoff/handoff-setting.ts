import { isAbsolute } from 'node:path'
import { fieldsOf, isNotBlank } from '@vellora/records/core/parsed.ts'
import { isRecordId } from '@vellora/records/core/record-id.ts'
import type { HandoffChange, HandoffSetting } from '@vellora/records/footage/clip/handoff.ts'
import { parseRecordsByUser, type RecordsByUser } from '@vellora/records/people/records-by-user.ts'
import {
  createPerUserKeeper,
  type PerUserKeeper,
  type PerUserKeeperDeps,
} from '../keepers/per-user-keeper.ts'

const HANDOFF_FOLDER_MAX = 1024

/** Keeping null turns the handoff off. */
export type HandoffSettingKeeper = PerUserKeeper<HandoffSetting | null>

type Settings = RecordsByUser<HandoffSetting | null>

export function createHandoffSettingKeeper(
  deps: Pick<PerUserKeeperDeps<unknown>, 'session' | 'store' | 'logger'>,
): HandoffSettingKeeper {
  return createPerUserKeeper({
    ...deps,
    what: 'The Clips from Snipwell setting',
    parseAll: parseHandoffSettings,
    withKept: withHandoffSetting,
  })
}

export function checkHandoffChange(
  typed: unknown,
): { readonly ok: true; readonly value: HandoffChange | null } | { readonly ok: false } {
  const value = typed === null ? null : readChange(typed)
  return value === undefined ? { ok: false } : { ok: true, value }
}

function parseHandoffSettings(stored: unknown): Settings {
  return parseRecordsByUser(stored, readSetting)
}

function withHandoffSetting(records: Settings, userId: string, setting: HandoffSetting | null): Settings {
  const { [userId]: _, ...others } = records
  return setting ? { ...others, [userId]: setting } : others
}

function readSetting(value: unknown): HandoffSetting | undefined {
  const change = readChange(value)
  const { pageName, pipelineName } = fieldsOf(value)
  if (!change || !isNotBlank(pageName) || !isNotBlank(pipelineName)) return undefined
  return { ...change, pageName, pipelineName }
}

function readChange(value: unknown): HandoffChange | undefined {
  const { folder, pageId, pipelineId } = fieldsOf(value)
  if (!isFolderPath(folder) || !isRecordId(pageId) || !isRecordId(pipelineId)) return undefined
  return { folder, pageId, pipelineId }
}

function isFolderPath(value: unknown): value is string {
  return (
    typeof value === 'string' &&
    value.length <= HANDOFF_FOLDER_MAX &&
    !value.includes('\0') &&
    isAbsolute(value)
  )
}
