import { heygenExpiryWarning, heygenKeyExpiry } from '@vellora/records/accounts/heygen-key.ts'
import {
  closedToVelloraWords,
  freeWayWords,
  hasFreeWay,
  isKeyToolAccount,
  TOOL_ACCOUNT_NAMES,
  type ToolAccount,
  type ToolAccountStatus,
} from '@vellora/records/accounts/tool-accounts.ts'
import { t, wordsLocale } from '@vellora/records/core/words.ts'
import { isCostTool } from '@vellora/records/costs/cost-tools.ts'
import { costQuantity } from '@vellora/records/costs/cost-words.ts'
import type { AccountBadge } from '../logic/ai-account-words.ts'

export type ToolAccountFact = { readonly term: string; readonly text: string }
export type ToolAccountWarning = { readonly tone: 'failed' | 'waiting'; readonly text: string }

type Connected = Extract<ToolAccountStatus, { readonly state: 'connected' }>

const BADGES: Readonly<Record<ToolAccountStatus['state'], AccountBadge>> = {
  connected: { tone: 'published', label: 'Connected' },
  signed_out: { tone: 'neutral', label: 'Not signed in' },
  sign_in_ended: { tone: 'failed', label: 'Sign-in ended' },
  out_of_credits: { tone: 'cost', label: 'Out of credits' },
  closed: { tone: 'neutral', label: 'Closed to Vellora' },
  could_not_check: { tone: 'neutral', label: 'Could not check' },
}

/** An account with a key has an API balance where the others have a sign-in and credits. */
const KEY_LABELS: Readonly<Partial<Record<ToolAccountStatus['state'], string>>> = {
  signed_out: 'No key yet',
  sign_in_ended: 'Key stopped working',
  out_of_credits: 'API balance is empty',
}

const USED_FOR: Readonly<Record<ToolAccount, () => string>> = {
  higgsfield: () => t('Painted pictures'),
  elevenlabs: () => t('Voices and music'),
  fal: () => t('Pictures and video clips from many models'),
  recraft: () => t('Icons and illustrations'),
  runway: () => t('Video clips that look filmed'),
  canva: () => t('Pictures from your own templates'),
  heygen: () => t('Videos of a talking presenter'),
}

export function toolAccountBadge(
  tool: ToolAccount,
  { state }: ToolAccountStatus,
  waiting: boolean,
): AccountBadge {
  if (waiting) return { tone: 'waiting', label: t('Waiting for your browser') }
  const { tone, label } = BADGES[state]
  return { tone, label: t((isKeyToolAccount(tool) && KEY_LABELS[state]) || label) }
}

export function toolUse(tool: ToolAccount): string {
  return USED_FOR[tool]()
}

/** The rows under the status. */
export function toolAccountFacts(
  tool: ToolAccount,
  status: ToolAccountStatus,
  waiting: boolean,
  now: number,
): readonly ToolAccountFact[] {
  const usedFor = { term: t('Used for'), text: toolUse(tool) }
  if (waiting) {
    const text = t('{tool} is open in your browser. Finish signing in there, and this shows it by itself.', {
      tool: TOOL_ACCOUNT_NAMES[tool],
    })
    return [usedFor, { term: t('How'), text }]
  }
  if (status.state === 'could_not_check') {
    return [usedFor, { term: t('Why'), text: status.reason }]
  }
  return status.state === 'connected' ? [usedFor, ...connectedFacts(tool, status, now)] : [usedFor]
}

export function toolAccountWarning(
  tool: ToolAccount,
  status: ToolAccountStatus,
  now: number,
): ToolAccountWarning | undefined {
  const name = TOOL_ACCOUNT_NAMES[tool]
  if (tool === 'heygen') return heygenWarning(status, now)
  if (status.state === 'sign_in_ended') {
    return hasFreeWay(tool)
      ? {
          tone: 'waiting',
          text: t('Until you reconnect, steps that use {name} are made the free Built-in way.', { name }),
        }
      : { tone: 'failed', text: t('Until you reconnect, Posts that use {name} wait.', { name }) }
  }
  if (status.state === 'out_of_credits') {
    const text = t('Until you top up your {name} plan, Posts that use {name} wait.', { name })
    return { tone: 'waiting', text }
  }
  if (status.state !== 'closed') return undefined
  return { tone: 'waiting', text: `${closedToVelloraWords(name)}. ${freeWayWords(name)}` }
}

export function toolAccountHint(tool: ToolAccount): string {
  const name = TOOL_ACCOUNT_NAMES[tool]
  if (tool === 'heygen') {
    return t(
      "{name} is used with a key you made in your own {name} account, kept on this computer only. Its API has a balance of its own, apart from your plan's credits.",
      { name },
    )
  }
  return tool === 'canva'
    ? t('Signing in opens {name} in your browser. It is on your own {name} plan, with no cost per Post.', {
        name,
      })
    : t('Signing in opens {name} in your browser. Its credits come from your own {name} plan.', { name })
}

/** "3 Mar 2027" */
export function keyEndDay(expiresAt: string): string {
  return new Date(expiresAt).toLocaleDateString(wordsLocale(), {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
  })
}

function connectedFacts(
  tool: ToolAccount,
  { balance, plan, keyExpiresAt }: Connected,
  now: number,
): ToolAccountFact[] {
  const facts: ToolAccountFact[] = []
  if (balance !== undefined && isCostTool(tool))
    facts.push({ term: t('Balance'), text: costQuantity(tool, balance) })
  if (plan !== undefined) {
    facts.push({
      term: t('Plan'),
      text: plan === 'free' ? t('Free plan') : t('Paid plan'),
    })
  }
  if (tool === 'heygen') {
    facts.push(
      { term: t('Key'), text: t('Kept on this computer only') },
      { term: t('Ends'), text: keyEndWords(keyExpiresAt, now) },
    )
  }
  return facts
}

function keyEndWords(expiresAt: string | undefined, now: number): string {
  if (expiresAt === undefined) return t('Does not end, or HeyGen did not say')
  const { days } = heygenKeyExpiry(expiresAt, now)
  const left = days > 1 ? t('in {days} days', { days }) : t('within a day')
  return `${keyEndDay(expiresAt)}, ${left}`
}

function heygenWarning(status: ToolAccountStatus, now: number): ToolAccountWarning | undefined {
  if (status.state === 'sign_in_ended') {
    const name = TOOL_ACCOUNT_NAMES.heygen
    return { tone: 'failed', text: t('Until you add a new key, Posts that use {name} wait.', { name }) }
  }
  const expiry = status.state === 'connected' ? heygenKeyExpiry(status.keyExpiresAt ?? null, now) : undefined
  return expiry?.state === 'soon' ? { tone: 'failed', text: heygenExpiryWarning(expiry.days) } : undefined
}
