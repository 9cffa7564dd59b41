import {
  PAGE_CHANGED_SINCE,
  type PageChangeAsked,
  type PageShown,
  pageStillAsLeft,
  preparePageChange,
  prepareRemoveLogo,
  readPageStep,
} from '@vellora/records/agent/changes/agent-page-look.ts'
import { readPutBack } from '@vellora/records/agent/changes/change-put-back.ts'
import { PAGE_LOGO_CHANNELS, PAGE_SETTINGS_CHANNELS } from '../page-settings/window-calls.ts'
import {
  answerValue,
  type ChangePreparer,
  deleting,
  type PrepareContext,
  type PutBack,
  readFirst,
  stepAt,
  undoable,
} from './prepared-change.ts'

export const changingPage: ChangePreparer<PageChangeAsked> = async (asked, context) => {
  const { page, call } = context
  const settings = await pageSettingsOf(context, 'changed')
  if (!settings.ok) return settings
  const prepared = preparePageChange(asked, settings.value, page.id)
  if (!prepared.ok) return prepared
  const { card, step } = prepared
  return undoable(card, step, async () => {
    await answerValue(call(PAGE_SETTINGS_CHANNELS.change, page.id, step.to))
    return step
  })
}

export const removingLogo: ChangePreparer<unknown> = async (_asked, context) => {
  const { page, call } = context
  const settings = await pageSettingsOf(context, 'removed')
  if (!settings.ok) return settings
  const prepared = prepareRemoveLogo(settings.value, page.id)
  return prepared.ok
    ? { ...prepared, steps: deleting(() => call(PAGE_LOGO_CHANNELS.remove, page.id)) }
    : prepared
}

export const pagePutBack: PutBack<PageShown> = (putBack, card, call) => async index => {
  const step = stepAt(readPutBack(putBack, card, 1, readPageStep), index)
  const now = await answerValue(call(PAGE_SETTINGS_CHANNELS.read, card.pageId))
  if (!pageStillAsLeft(step, now)) throw new Error(PAGE_CHANGED_SINCE)
  await answerValue(call(PAGE_SETTINGS_CHANNELS.change, card.pageId, step.from))
}

function pageSettingsOf({ page, call }: PrepareContext, verb: 'changed' | 'removed') {
  return readFirst("the Page's settings", answerValue(call(PAGE_SETTINGS_CHANNELS.read, page.id)), verb)
}
