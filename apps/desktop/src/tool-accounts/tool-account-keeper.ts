/*
 * Publishes one state of how the tool accounts stand, and runs the sign-ins, sign-outs and key
 * additions that change it. A look asks about every tool side by side, and an action that succeeds
 * ends with a new look. What is published joins those statuses with the sign-ins someone is still
 * waiting for. Beside them the keeper remembers the open browser tabs of each tool, which share
 * one abort signal, and the tools that turned Vellora away. A failed sign-in or sign-out is logged
 * and answered in words.
 */
import {
  closedToVelloraWords,
  freeWayWords,
  hasFreeWay,
  isKeyToolAccount,
  parseToolAccount,
  TOOL_ACCOUNT_NAMES,
  TOOL_ACCOUNTS,
  type ToolAccount,
  type ToolAccountStatus,
} from '@vellora/records/accounts/tool-accounts.ts'
import type {
  HeygenKeyResult,
  ToolAccountResult,
  ToolAccountStatuses,
  ToolAccountsState,
} from '@vellora/records/accounts/tool-accounts-state.ts'
import { asSentence, sentence, sentenceBy, sentences } from '@vellora/records/core/sentence.ts'
import { t } from '@vellora/records/core/words.ts'
import type { Remove } from '../base/listeners.ts'
import { createObservable } from '../base/observable.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { failedAnswer, wordingOf } from '../base/worded-error.ts'
import { createLooking, type Looking } from '../keepers/looking.ts'
import { describeFailure } from '../session/describe-failure.ts'
import { wasTurnedAway } from './sign-in-errors.ts'
import type { ToolAccountLook } from './tool-account-look.ts'

/** Its operations take what the window sent, and check it themselves. */
export type ToolAccountKeeper = Looking & {
  readonly state: () => ToolAccountsState
  readonly onChange: (listener: (state: ToolAccountsState) => void) => Remove
  /** Resolves when the sign-in in the browser has ended. */
  readonly signIn: (tool: unknown) => Promise<ToolAccountResult>
  /**
   * Also ends a sign-in that is still open in the browser.
   */
  readonly signOut: (tool: unknown) => Promise<ToolAccountResult>
  readonly addHeygenKey: (pasted: unknown) => Promise<HeygenKeyResult>
}

export type ToolAccountKeeperDeps = {
  readonly look: ToolAccountLook
  /**
   * The signal aborts when another tab finished the sign-in or a sign-out came. A sign-in must
   * store nothing after that, or it would undo the sign-out.
   */
  readonly signIn: (tool: ToolAccount, signal: AbortSignal) => Promise<void>
  readonly signOut: (tool: ToolAccount) => Promise<void>
  readonly addHeygenKey?: (pasted: unknown) => Promise<HeygenKeyResult>
  readonly now?: () => number
  readonly logger?: WarningLog
}

/** The browser's tabs in which a sign-in is open. It may be finished in any of them, which ends the others. */
type SignInTabs = {
  /**
   * Shared by all tabs of one tool. It also tells afterwards whether a try that rejected was ended
   * on purpose or failed by itself.
   */
  readonly ending: AbortController
  /** How many are open, and how many were opened so far. */
  open: number
  /**
   * Never goes down, so it can number the tries; the count of open tabs does go down.
   */
  opened: number
  /** Whether the newest one is still open. Who left an older one alone waits for nothing. */
  isAwaited: boolean
}

const DONE = { ok: true } as const

/** How every Tool Account stands on this Computer. It has no timer: it looks when asked, and after each change. */
export function createToolAccountKeeper(deps: ToolAccountKeeperDeps): ToolAccountKeeper {
  const { warn } = createWarnings(deps.logger)
  const published = createObservable<ToolAccountsState>({ phase: 'looking' }, error =>
    warn(`A window could not be told about the Tool Accounts: ${describeFailure(error)}`),
  )
  // An entry lasts while a tab is open, unless a sign-out removes it first. Tries still running
  // keep their own reference to the removed one.
  const signingIn = new Map<ToolAccount, SignInTabs>()
  /** The tools that turned Vellora away at their last sign-in. */
  const turnedAway = new Set<ToolAccount>()
  // Undefined until the first look has ended. Until then nothing is published and no sign-in
  // starts.
  let statuses: ToolAccountStatuses | undefined

  const looking = createLooking({
    async look() {
      statuses = await ofEveryTool(lookAt)
      publish()
    },
    failed: error => warn(`Could not look at the Tool Accounts: ${describeFailure(error)}`),
    now: deps.now ?? Date.now,
  })

  async function lookAt(tool: ToolAccount): Promise<ToolAccountStatus> {
    const name = TOOL_ACCOUNT_NAMES[tool]
    try {
      const status = await deps.look(tool)
      // A look that finds the account signed in outweighs an earlier refusal. Otherwise the
      // refusal hides what was found, so a signed-out tool shows as closed.
      if (isSignedIn(status)) turnedAway.delete(tool)
      return turnedAway.has(tool) ? { state: 'closed' } : status
    } catch (error) {
      // Caught for each tool, so that one unreadable sign-in does not take the statuses of the
      // others with it.
      warn(`Could not look at the ${name} sign-in: ${describeFailure(error)}`)
      return {
        state: 'could_not_check',
        // Worded when it is read, in the language of who reads it.
        get reason() {
          return t('Vellora could not read your {name} sign-in on this computer.', { name })
        },
      }
    }
  }

  function publish() {
    if (!statuses) return
    // A tool with only an older tab open is left out, and the rest keep the order of
    // `TOOL_ACCOUNTS`.
    published.change({
      phase: 'ready',
      statuses,
      signingIn: TOOL_ACCOUNTS.filter(tool => signingIn.get(tool)?.isAwaited),
    })
  }

  function abandonSignIn(tool: ToolAccount) {
    // The abort comes first, so tries still under way end as done and not as failures. Removing
    // the entry gives the next sign-in a new controller, since an aborted one cannot be used
    // again.
    signingIn.get(tool)?.ending.abort()
    signingIn.delete(tool)
    turnedAway.delete(tool)
  }

  async function signIn(tool: ToolAccount): Promise<ToolAccountResult> {
    const name = TOOL_ACCOUNT_NAMES[tool]
    if (isKeyToolAccount(tool)) {
      return failedAnswer(
        sentence('{name} is added with a key from your {name} account. Use Add your {name} key.', { name }),
      )
    }
    // The check for an existing sign-in below needs statuses, so a first look must have ended.
    await looking.start()
    if (!statuses)
      return failedAnswer('Vellora is still looking at your Tool Accounts. Try again in a moment.')
    if (isSignedIn(statuses[tool])) return failedAnswer(sentence('{name} is already signed in.', { name }))
    turnedAway.delete(tool)
    // A further try joins the tabs already open, so that success in one can end them all.
    const tabs = signingIn.get(tool) ?? newTabs()
    // Numbers this try. With two tabs, `opened` is 2: if the first fails, 1 < 2 and it ends
    // quietly; if the second fails, 2 < 2 is false and its person is told.
    const mine = ++tabs.opened
    tabs.open++
    tabs.isAwaited = true
    signingIn.set(tool, tabs)
    publish()
    try {
      await deps.signIn(tool, tabs.ending.signal)
      // This try has already settled, so the abort reaches only the other tabs. It comes before
      // the look so that they stop at once, and a look that threw would still be answered as done.
      tabs.ending.abort()
      await looking.rescan()
      return DONE
    } catch (error) {
      // It was finished in another tab, a sign-out came, or its person has gone on to a newer one.
      return tabs.ending.signal.aborted || mine < tabs.opened ? DONE : await signInFailed(tool, error)
    } finally {
      tabs.open--
      // An older tab that ends must not hide that the newest is still awaited.
      if (mine === tabs.opened) tabs.isAwaited = false
      // After a sign-out, a newer sign-in may have put its own entry under this tool. Comparing
      // the objects keeps this older try from removing it.
      if (tabs.open === 0 && signingIn.get(tool) === tabs) signingIn.delete(tool)
      publish()
    }
  }

  async function signInFailed(tool: ToolAccount, error: unknown): Promise<ToolAccountResult> {
    const name = TOOL_ACCOUNT_NAMES[tool]
    warn(`Could not sign in to ${name}: ${describeFailure(error)}`)
    // Only a tool that has a free way and turned Vellora away is remembered as closed. Any other
    // failure keeps its own words and leaves the status alone.
    if (!hasFreeWay(tool) || !wasTurnedAway(error)) return failedAnswer(wordingOf(error))
    // Added before the look, which reads this set and publishes the tool as closed.
    turnedAway.add(tool)
    await looking.rescan()
    return failedAnswer(
      sentence('{0}. {1}', {
        0: asSentence(sentenceBy(() => closedToVelloraWords(name))),
        1: asSentence(sentenceBy(() => freeWayWords(name))),
      }),
    )
  }

  async function signOut(tool: ToolAccount): Promise<ToolAccountResult> {
    const name = TOOL_ACCOUNT_NAMES[tool]
    await looking.start()
    // Comes before the stored sign-in is deleted. A try still running could otherwise finish
    // afterwards and store a new one.
    abandonSignIn(tool)
    try {
      await deps.signOut(tool)
    } catch (error) {
      warn(`Could not sign out of ${name}: ${describeFailure(error)}`)
      // The open tabs stay abandoned even though the stored sign-in could not be removed.
      return failedAnswer(
        sentence('Vellora could not sign you out of {name}: {words}', {
          name,
          words: asSentence(wordingOf(error)),
        }),
      )
    }
    await looking.rescan()
    return DONE
  }

  return {
    ...looking,
    state: published.state,
    onChange: published.onChange,
    signIn: forTool(signIn),
    signOut: forTool(signOut),
    async addHeygenKey(pasted) {
      if (!deps.addHeygenKey) return failedAnswer('Vellora cannot keep a HeyGen key on this computer.')
      await looking.start()
      const answer = await deps.addHeygenKey(pasted)
      // A key that was not accepted changes no status, so only an accepted one needs a new look.
      if (answer.ok) await looking.rescan()
      return answer
    },
  }
}

async function ofEveryTool(
  lookAt: (tool: ToolAccount) => Promise<ToolAccountStatus>,
): Promise<ToolAccountStatuses> {
  // Results are matched by position, so the names and the calls must keep the same order. Two
  // swapped names would still compile and show one tool's status under another.
  const [higgsfield, elevenlabs, fal, recraft, runway, canva, heygen] = await Promise.all([
    lookAt('higgsfield'),
    lookAt('elevenlabs'),
    lookAt('fal'),
    lookAt('recraft'),
    lookAt('runway'),
    lookAt('canva'),
    lookAt('heygen'),
  ])
  return { higgsfield, elevenlabs, fal, recraft, runway, canva, heygen }
}

function forTool(act: (tool: ToolAccount) => Promise<ToolAccountResult>) {
  return async (given: unknown): Promise<ToolAccountResult> => {
    // The value comes from the window unchecked. One that names no known tool is answered with its
    // problems and never reaches the action.
    const tool = parseToolAccount(given)
    return tool.ok ? act(tool.value) : failedAnswer(sentences(...tool.problems))
  }
}

function newTabs(): SignInTabs {
  return { ending: new AbortController(), open: 0, opened: 0, isAwaited: false }
}

function isSignedIn({ state }: ToolAccountStatus): boolean {
  // An account without credits has a working sign-in, so signing in again is refused for it too.
  return state === 'connected' || state === 'out_of_credits'
}
