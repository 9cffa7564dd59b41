import { fieldsOf, isOneOf, isText, type ReadResult, readList, unreadable } from '../core/parsed.ts'
import { isRecordId } from '../core/record-id.ts'
import { t } from '../core/words.ts'
import { PLATFORMS, type Platform } from './channel.ts'

export const WIZARD_PLATFORMS = PLATFORMS

export type WizardChannel = {
  readonly id: string
  readonly platform: Platform
  readonly name: string
  readonly connected: boolean
  readonly coverNote?: string
}

export function readWizardChannels(body: unknown, pageId: string): ReadResult<readonly WizardChannel[]> {
  const { channels } = fieldsOf(body)
  if (!Array.isArray(channels)) {
    return unreadable(t("The online service's answer does not list the Page's Channels."))
  }
  return readList(
    channels,
    entry => readWizardChannel(entry, pageId),
    value =>
      t("Channel {number} in the online service's answer is not a Channel of this Page.", { number: value }),
  )
}

function readWizardChannel(entry: unknown, pageId: string): WizardChannel | undefined {
  const fields = fieldsOf(entry)
  const { id, platform, name, state, coverNote } = fields
  if (!isRecordId(id) || fields.pageId !== pageId || !isOneOf(WIZARD_PLATFORMS, platform)) return undefined
  if (typeof name !== 'string' || typeof state !== 'string') return undefined
  return { id, platform, name, connected: state === 'connected', ...(isText(coverNote) && { coverNote }) }
}
