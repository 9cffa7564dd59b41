import type { AddonInstalls } from '@vellora/records/addons/install-standings.ts'
import type { AddonWorld } from '@vellora/records/agent/changes/addon-world.ts'
import {
  type AddonChangeAsked,
  type AddonShown,
  addonComputerOf,
  prepareAddonChange,
  readAddonPutBack,
} from '@vellora/records/agent/changes/agent-addons.ts'
import { quoted } from '@vellora/records/core/agent-quoted.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { sentenceBy } from '@vellora/records/core/sentence.ts'
import {
  addonsUsedBy,
  type PipelineAddons,
  pipelinesUsing,
} from '@vellora/records/pipelines/pipeline-addons.ts'
import type { WindowCall } from '@vellora/records/window/window-call.ts'
import { ADDON_INSTALLS_CHANNELS, ADDONS_CHANNELS } from '../addons/window-calls.ts'
import { WordedError } from '../base/worded-error.ts'
import { COMPUTERS_CHANNELS } from '../computers/window-calls.ts'
import { LIBRARY_CHANNELS } from '../library/window-calls.ts'
import { PIPELINES_CHANNELS } from '../pipelines/window-calls.ts'
import {
  answerValue,
  type ChangePreparer,
  oneStep,
  type PrepareContext,
  type PutBack,
  readFirst,
  refusedByList,
  stepAt,
} from './prepared-change.ts'

const STOPPED = 'It was stopped.'
const USED_BY_MAX = 50

type Installing = Pick<PrepareContext, 'call' | 'ways'>

const JOBS = {
  install_addon: { job: 'install', verb: 'installed' },
  update_addon: { job: 'update', verb: 'updated' },
  remove_addon: { job: 'remove', verb: 'removed' },
} as const

export const prepareAddon: ChangePreparer<AddonChangeAsked> = async (asked, context) => {
  const { page, call } = context
  const { action, addon: id } = asked
  const { job, verb } = JOBS[action]
  const world = await readFirst('the Add-ons', worldOf(call), verb)
  if (!world.ok) return world
  const isRemoval = job === 'remove' && world.value.installs.installed.some(addon => addon.id === id)
  const usedBy = isRemoval
    ? await readFirst(`which Pipelines use ${quoted(id)}`, pipelinesUsingAddon(id, call), verb)
    : undefined
  if (usedBy?.ok === false) return usedBy

  const prepared = prepareAddonChange(asked, world.value, page.id, usedBy?.value ?? [])
  if (!prepared.ok) return prepared.refuse ? refusedByList(prepared.refuse, prepared, context) : prepared
  const { card, step } = prepared
  const version = card.action === 'update_addon' ? card.versions.to : undefined
  const stop = job === 'remove' ? undefined : () => call(ADDON_INSTALLS_CHANNELS.cancel, id)
  return {
    ok: true,
    card,
    steps: { ...oneStep(() => work(context, job, id, version).then(() => step)), stop },
    planned: step && [step],
  }
}

export const addonPutBack: PutBack<AddonShown> = (putBack, card, call, ways) => async index => {
  const { addonId } = stepAt(readAddonPutBack(putBack, card, 1), index)
  await work({ call, ways }, card.action === 'install_addon' ? 'remove' : 'install', addonId)
}

async function worldOf(call: WindowCall): Promise<AddonWorld> {
  const copy = await call(ADDONS_CHANNELS.copy)
  const { entries } = (copy.ok && copy.value) || (await answerValue(call(ADDONS_CHANNELS.catalogue)))
  const installs = await call(ADDON_INSTALLS_CHANNELS.state)
  const graphicsCard = await call(COMPUTERS_CHANNELS.graphicsCard).catch(() => null)
  return { entries, installs, computer: addonComputerOf(installs, graphicsCard) }
}

/** The names of the Pipelines on all of the Member's Pages. */
async function pipelinesUsingAddon(addonId: string, call: WindowCall): Promise<readonly string[]> {
  const uses: PipelineAddons[] = []
  for (const page of await answerValue(call(LIBRARY_CHANNELS.pages))) {
    const { pipelines } = await answerValue(call(PIPELINES_CHANNELS.list, page.id))
    const reads = pipelines
      .filter(({ state }) => state !== 'ended')
      .map(async ({ id, name, state }) => {
        const { current } = await answerValue(call(PIPELINES_CHANNELS.recipe, page.id, id))
        return { pipelineName: name, state, addons: addonsUsedBy(current?.steps ?? []) }
      })
    uses.push(...(await Promise.all(reads)))
  }
  return [...new Set(pipelinesUsing(addonId, uses))].slice(0, USED_BY_MAX)
}

/** Runs one of the installer's jobs to its end. `version` is the one that an update must end at. */
async function work(context: Installing, job: 'install' | 'update' | 'remove', id: string, version?: string) {
  const start = await context.call(ADDON_INSTALLS_CHANNELS[job], id)
  if (!start.began) throw new WordedError(sentenceBy(() => start.words))
  const installs = await installsOnceDone(context, id)
  const installed = installs.installed.find(addon => addon.id === id)
  const words = sentenceBy(() => ownValue(installs.failed, id))
  if (job === 'remove') {
    if (installed) throw new WordedError(words ?? 'It is still installed.')
  } else if (!installed || (version !== undefined && installed.version !== version)) {
    throw new WordedError(words ?? STOPPED)
  }
}

/** How the installations stand once no job of this Add-on runs or waits. */
function installsOnceDone({ call, ways }: Installing, id: string): Promise<AddonInstalls> {
  return new Promise((resolve, reject) => {
    const stopListening = ways.onAddonInstalls(look)
    call(ADDON_INSTALLS_CHANNELS.state).then(look, reject)

    function look(installs: AddonInstalls) {
      if (ownValue(installs.working, id)) return
      stopListening()
      resolve(installs)
    }
  })
}
