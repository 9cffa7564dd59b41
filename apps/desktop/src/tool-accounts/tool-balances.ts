import {
  HEYGEN_BILLING_PAGE,
  heygenKeyExpiry,
  readHeygenAccount,
} from '@vellora/records/accounts/heygen-key.ts'
import type { ToolAccount } from '@vellora/records/accounts/tool-accounts.ts'
import { sentence } from '@vellora/records/core/sentence.ts'
import type { SIGNED_IN_COST_TOOLS } from '@vellora/records/costs/cost-tools.ts'
import { BALANCE_TOOL, readHiggsfieldBalance } from '@vellora/records/making/paid/higgsfield-balance.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { CostOkError } from '../session/cost-ok-error.ts'
import { describeFailure } from '../session/describe-failure.ts'
import type { ToolAccountMap } from './accounts.ts'
import { askTool } from './ask-tool.ts'
import { heygenClient } from './heygen-client.ts'
import { heygenFailureDetail, loadHeygenKey } from './heygen-key.ts'
import { wasSignInRefused } from './mcp-errors.ts'
import { currentSignIn, type SignInStore, signInTokens } from './sign-in-renewal.ts'
import { canBeRenewed, signInHasEnded } from './stored-sign-in.ts'

/**
 * Higgsfield's credits or HeyGen's dollars; null for a tool that shows none. Fails with a `CostOkError`, also for
 * ElevenLabs when nobody is signed in to it: a Post that pays it could only stop half-way.
 */
export type ToolBalances = { readonly read: (tool: ToolAccount) => Promise<number | null> }

export type ToolBalancesDeps = {
  readonly store: SignInStore
  readonly accounts: Pick<ToolAccountMap, 'higgsfield' | 'elevenlabs' | 'heygen'>
  readonly timeoutMs?: number
  readonly now?: () => number
  readonly logger?: WarningLog
}

type SignedInTool = (typeof SIGNED_IN_COST_TOOLS)[number]

export const NO_BALANCES: ToolBalances = { read: async () => null }

/** As sentences name it. */
export const HEYGEN_TOP_UP_PAGE = HEYGEN_BILLING_PAGE.replace('https://', '')

const BALANCE_TIMEOUT_MS = 10_000

export function toolBalances(deps: ToolBalancesDeps): ToolBalances {
  const { store, accounts, timeoutMs = BALANCE_TIMEOUT_MS, now = Date.now } = deps
  const logger = createWarnings(deps.logger)
  const { higgsfield, elevenlabs, heygen } = accounts
  const { name } = higgsfield
  const signInEnded = (tool: SignedInTool = 'higgsfield') =>
    new CostOkError(
      sentence('Your {name} sign-in has ended. Sign in to {name} again.', { name: accounts[tool].name }),
      false,
      tool,
    )
  const notRead = () =>
    new CostOkError(
      sentence('Vellora could not read your {name} balance just now. Try again in a moment.', { name }),
      true,
    )

  async function signInTo(tool: SignedInTool) {
    const account = accounts[tool]
    const signIn = await currentSignIn(account, store, { now, logger })
    if (!signIn) {
      const form =
        tool === 'higgsfield'
          ? 'Vellora is not signed in to {name}, so it cannot see your balance. Sign in to {name}, then pick this Post up.'
          : 'Vellora is not signed in to {name}, which this Post needs. Sign in to {name}, then pick this Post up.'
      throw new CostOkError(sentence(form, { name: account.name }), false, tool)
    }
    if (signInHasEnded(signIn, now()) && !canBeRenewed(signIn)) {
      logger.warn(`${account.name}'s sign-in ended at ${new Date(signIn.expiresAt ?? now()).toISOString()}.`)
      throw signInEnded(tool)
    }
    return signIn
  }

  async function askHiggsfield(): Promise<number> {
    const signIn = await signInTo('higgsfield')
    const tokens = signInTokens(higgsfield, store, signIn, { now, logger })
    const credits = readHiggsfieldBalance(await askTool(higgsfield, tokens, BALANCE_TOOL, timeoutMs))
    if (credits.ok) return credits.value
    logger.warn(`Higgsfield's balance could not be read: ${credits.problems.join(' ')}`)
    throw notRead()
  }

  function higgsfieldBalance(): Promise<number> {
    return askHiggsfield().catch((error: unknown) => {
      if (error instanceof CostOkError) throw error
      logger.warn(`Higgsfield's balance could not be read: ${describeFailure(error)}`)
      throw wasSignInRefused(error) ? signInEnded() : notRead()
    })
  }

  /** Its balance isn't asked for: only whether the sign-in holds. */
  async function checkElevenlabsSignIn(): Promise<null> {
    await signInTo('elevenlabs').catch((error: unknown) => {
      if (error instanceof CostOkError) throw error
      logger.warn(`The sign-in to ${elevenlabs.name} could not be read: ${describeFailure(error)}`)
      if (wasSignInRefused(error)) throw signInEnded('elevenlabs')
    })
    return null
  }

  async function heygenBalance(): Promise<number | null> {
    const stored = await loadHeygenKey(store)
    if (!stored) {
      throw needsKey(
        'Vellora has no HeyGen key on this computer, so it cannot see your HeyGen API balance. Add your HeyGen key on Connections, then pick this Post up.',
      )
    }
    if (heygenKeyExpiry(stored.expiresAt, now()).state === 'ended') {
      throw needsKey('Your HeyGen key has expired. Add a new HeyGen key on Connections.')
    }
    try {
      const client = heygenClient({ key: stored.key, baseUrl: heygen.apiUrl, timeoutMs })
      return readHeygenAccount(await client.me()).balanceUsd ?? null
    } catch (error) {
      if (wasSignInRefused(error)) {
        logger.warn(`HeyGen would not take the key (${heygenFailureDetail(error)}).`)
        throw needsKey('HeyGen is not accepting your HeyGen key. Add a new HeyGen key on Connections.')
      }
      logger.warn(`HeyGen's balance could not be read: ${heygenFailureDetail(error)}`)
      const form =
        'Vellora could not read your HeyGen API balance just now (the top-up page is {page}). Try again in a moment.'
      throw new CostOkError(sentence(form, { page: HEYGEN_TOP_UP_PAGE }), true)
    }
  }

  return {
    async read(tool) {
      if (tool === 'heygen') return heygenBalance()
      if (tool === 'elevenlabs') return checkElevenlabsSignIn()
      return tool === 'higgsfield' ? higgsfieldBalance() : null
    },
  }
}

function needsKey(sentence: string): CostOkError {
  return new CostOkError(sentence, false, 'heygen')
}
