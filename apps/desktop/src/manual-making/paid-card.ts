import { readFile } from 'node:fs/promises'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { valueRead } from '@vellora/records/core/parsed.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { COST_TOOL_NAMES, COST_TOOLS, type CostTool, isCostTool } from '@vellora/records/costs/cost-tools.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import type { StepJournal } from '@vellora/records/making/journal/step-journal.ts'
import type { ManualPaidCard } from '@vellora/records/making/manual/manual-making-state.ts'
import {
  type ManualPaidOffer,
  manualPaid,
  manualPaidMore,
  type PaidFacts,
} from '@vellora/records/making/manual/manual-paid.ts'
import { spentOnTool } from '@vellora/records/making/paid/cost-approval.ts'
import { costWaitWhy } from '@vellora/records/making/paid/cost-wait.ts'
import { readPlateList } from '@vellora/records/making/paid/plate-list.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { readNarration } from '@vellora/records/steps/tools/narration.ts'
import {
  type BalanceLook,
  type KnownBalance,
  type OpenPost,
  type PaidAsk,
  pathIn,
  recipeStepOf,
  wordsFor,
} from './open-post.ts'

export type BalanceDeps = {
  /** Null when the tool names none. */
  readonly balance: (tool: CostTool) => Promise<number | null>
  /** Whether the Maker has any sign-in to the tool here, ended or not. */
  readonly connected: (tool: CostTool) => Promise<boolean>
}

/** `undefined` unless a paid step at the frontier waits for its button. */
export async function paidAskOf(post: OpenPost, journal: StepJournal): Promise<PaidAsk | undefined> {
  const front = post.view.steps[post.view.frontier]
  const waits = front?.run === 'paid' && (front.state === 'waiting' || front.state === 'failed')
  const step = waits ? recipeStepOf(post, front.id) : undefined
  if (!step) return undefined
  const jobs = ownValue(journal.steps, step.id)?.jobs ?? []
  return {
    step: step.id,
    tool: isCostTool(step.tool) ? step.tool : undefined,
    input: {
      step,
      facts: await paidFactsOf(post, step),
      creditCaps: post.opened.post.creditCaps,
      spent: Object.fromEntries(COST_TOOLS.map(tool => [tool, spentOnTool(journal, tool)])),
      stepPaid: sumOf(
        jobs.filter(({ tool, failed }) => tool === step.tool && !failed).map(({ credits }) => credits),
      ),
    },
    more: post.extra?.step === step.id ? post.extra.wait : undefined,
  }
}

export function paidCardOf({ paidAsk: ask, balances }: OpenPost): ManualPaidCard | null {
  if (!ask) return null
  const { step, tool, more } = ask
  if (!tool) return { kind: 'offer', step, offer: offerOf(ask), why: null }
  const toolName = COST_TOOL_NAMES[tool]
  const look = balances.get(tool)
  if (!look || look.kind === 'reading') return { kind: 'reading', step, toolName }
  if (look.kind === 'unread') {
    return {
      kind: 'unread',
      step,
      toolName,
      get message() {
        return translated(look.message)
      },
    }
  }
  return {
    kind: 'offer',
    step,
    offer: offerOf(ask, look),
    get why() {
      return more ? costWaitWhy(more) : null
    },
  }
}

export function offerOf({ input, more }: PaidAsk, look?: KnownBalance): ManualPaidOffer {
  const balance = look?.kind === 'read' ? look.amount : null
  const connected = look?.kind !== 'not_connected'
  const { creditCaps, spent } = input
  return more
    ? manualPaidMore({ wait: more, creditCaps, spent, balance, connected })
    : manualPaid({ ...input, balance, connected })
}

/** Runs beside the keeper's turns; of two looks the newer one wins. */
export async function lookAtBalance(post: OpenPost, tool: CostTool, deps: BalanceDeps): Promise<void> {
  const reading = { kind: 'reading' } as const
  post.balances.set(tool, reading)
  const look = await readBalance(tool, deps)
  if (post.balances.get(tool) === reading) post.balances.set(tool, look)
}

export async function readBalance(
  tool: CostTool,
  { connected, balance }: BalanceDeps,
): Promise<Exclude<BalanceLook, { readonly kind: 'reading' }>> {
  try {
    return (await connected(tool)) ? { kind: 'read', amount: await balance(tool) } : { kind: 'not_connected' }
  } catch (error) {
    return {
      kind: 'unread',
      message: wordsFor(error, sentence('read your {name} balance', { name: COST_TOOL_NAMES[tool] })),
    }
  }
}

/** Without facts the price rests on the usual estimate. */
async function paidFactsOf(post: OpenPost, { settings: { action }, reads }: Step): Promise<PaidFacts> {
  const input = reads?.[0]
  if (input === undefined || (action !== 'text_to_speech' && action !== 'plates')) return {}
  const text = await readFile(pathIn(post, input), 'utf8').catch(() => '')
  return action === 'plates'
    ? { plates: valueRead(readPlateList(text))?.length }
    : { narrationCharacters: valueRead(readNarration(text))?.length }
}
