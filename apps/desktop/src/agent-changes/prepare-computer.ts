import {
  type ClipsNow,
  COMPUTER_CHANGED_SINCE,
  type ComputerCall,
  type ComputerSettingsAsked,
  type ComputerShown,
  lineBack,
  lineForward,
  lineStillAsLeft,
  type MakingAsked,
  prepareComputerSettings,
  prepareMaking,
  readComputerPutBack,
} from '@vellora/records/agent/changes/agent-computer.ts'
import type { ComputerLine } from '@vellora/records/agent/changes/computer-lines.ts'
import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { WindowCall } from '@vellora/records/window/window-call.ts'
import { COMPUTERS_CHANNELS } from '../computers/window-calls.ts'
import { HANDOFF_CHANNELS, SETTINGS_CHANNELS } from '../settings/window-calls.ts'
import {
  answerValue,
  type ChangePreparer,
  type PreparedChange,
  type PutBack,
  readFirst,
  stepAt,
} from './prepared-change.ts'

const NOT_KEPT = 'Vellora could not keep this setting on this computer. Try again.'

export const changingSettings: ChangePreparer<ComputerSettingsAsked> = async (asked, { page, call }) => {
  const now = await readFirst("this Computer's settings", answerValue(call(SETTINGS_CHANNELS.computer)))
  if (!now.ok) return now
  const clips =
    asked.clips === undefined ? undefined : await clipsNow(asked.clips, call).catch(() => undefined)
  return ready(prepareComputerSettings(asked, now.value, clips, page.id), call)
}

export const settingMaking: ChangePreparer<MakingAsked> = async (asked, { page, call }) => {
  const computers = await readFirst(
    "the Page's Computers",
    answerValue(call(COMPUTERS_CHANNELS.read, page.id)),
  )
  return computers.ok ? ready(prepareMaking(asked, computers.value, page), call) : computers
}

export const computerPutBack: PutBack<ComputerShown> = (putBack, card, call) => async index => {
  const { line } = stepAt(readComputerPutBack(putBack, card, card.lines.length), index)
  if (!lineStillAsLeft(line, await nowOf(line, call))) throw new Error(COMPUTER_CHANGED_SINCE)
  await apply(lineBack(line), call)
}

async function clipsNow(asked: string | null, call: WindowCall): Promise<ClipsNow> {
  const { setting } = await answerValue(call(HANDOFF_CHANNELS.handoff))
  return { setting, choices: asked === null ? [] : await answerValue(call(HANDOFF_CHANNELS.handoffChoices)) }
}

function ready(prepared: ReturnType<typeof prepareMaking>, call: WindowCall): PreparedChange {
  if (!prepared.ok) return prepared
  const { card, steps: planned } = prepared
  const saves = card.lines.map(lineForward)
  const step = async (index: number) => {
    const save = saves[index]
    if (save) await apply(save, call)
    return planned[index]
  }
  return { ok: true, card, planned, steps: { total: saves.length, step } }
}

async function apply(save: ComputerCall, call: WindowCall): Promise<void> {
  if (!(await isKept(save, call))) throw new Error(NOT_KEPT)
}

/** Makes the save. Each answers the setting as it was kept, which is the old one when the disk refused it. */
async function isKept(save: ComputerCall, call: WindowCall): Promise<boolean> {
  switch (save.kind) {
    case 'settings': {
      const kept = fieldsOf(await answerValue(call(SETTINGS_CHANNELS.changeComputer, save.change)))
      return Object.entries(save.change).every(([setting, value]) => kept[setting] === value)
    }
    case 'making':
      return (await answerValue(call(COMPUTERS_CHANNELS.setMaking, save.pageId, save.making))) === save.making
    case 'clips': {
      const { setting } = await answerValue(call(HANDOFF_CHANNELS.changeHandoff, save.clips))
      return setting?.pipelineId === save.clips?.pipelineId && setting?.folder === save.clips?.folder
    }
  }
}

async function nowOf(line: ComputerLine, call: WindowCall): Promise<ComputerLine['to'] | undefined> {
  if (line.setting === 'clips') return (await answerValue(call(HANDOFF_CHANNELS.handoff))).setting
  if (line.setting !== 'making') return (await answerValue(call(SETTINGS_CHANNELS.computer)))[line.setting]
  const computers = await answerValue(call(COMPUTERS_CHANNELS.read, line.pageId))
  return computers.find(({ isThis }) => isThis)?.making
}
