/*
 * Holds in memory what the two AI tools last said about their sign-ins, next to the Member's saved
 * choices, and publishes both as one state. A look loads the choices, asks both tools side by side
 * and then publishes; before the first look has ended the phase stays `looking`. Setters check
 * their input, then queue a change that waits for a look, writes the file and only after that
 * updates memory and publishes. Input that is turned down and failed writes come back as worded
 * answers, so a caller can show them as they are.
 */
import { join } from 'node:path'
import type {
  AiAccountResult,
  AiAccountStatus,
  AiAccountStatuses,
  AiAccountsState,
} from '@vellora/records/accounts/ai-account-status.ts'
import {
  AI_ACCOUNT_NAMES,
  AI_APP_NAMES,
  type AiAccount,
  type AiDefaults,
  checkModelAndEffortChange,
  defaultAiDefaults,
  parseAiAccount,
  parseAiDefaults,
  whyStepsAreOff,
} from '@vellora/records/accounts/ai-accounts.ts'
import { sentence, sentences } from '@vellora/records/core/sentence.ts'
import { t } from '@vellora/records/core/words.ts'
import { sentenceOf } from '../base/error-message.ts'
import type { Remove } from '../base/listeners.ts'
import { createObservable } from '../base/observable.ts'
import { createSerialQueue } from '../base/serial-queue.ts'
import { createWarnings, type WarningLog } from '../base/warnings.ts'
import { failedAnswer, wordingOf } from '../base/worded-error.ts'
import { type JsonFile, jsonFile } from '../files/json-file.ts'
import { createLooking, type Looking } from '../keepers/looking.ts'

export type AiAccountKeeperDeps = {
  /**
   * A rejection is allowed here: it becomes a `could_not_check` status for that account alone.
   */
  readonly detect: (account: AiAccount) => Promise<AiAccountStatus>
  readonly store: JsonFile
  readonly openSignIn: (account: AiAccount) => Promise<void>
  readonly logger?: WarningLog
  readonly now?: () => number
}

/** Which sign-ins this Computer's AI tools hold, and the Member's choices of account, Model and effort. */
export type AiAccountKeeper = Looking & {
  readonly state: () => AiAccountsState
  readonly onChange: (listener: (state: AiAccountsState) => void) => Remove
  /** The built-in choices while the file can't be read. Does not wait for a look. */
  readonly defaults: () => Promise<AiDefaults>
  /**
   * Takes `unknown` because the value is parsed here; callers need not check it first.
   */
  readonly setDefaultAccount: (account: unknown) => Promise<AiAccountResult>
  readonly setModelAndEffort: (account: unknown, change: unknown) => Promise<AiAccountResult>
  /** Succeeds once the terminal is open; the Member presses "Check again" afterwards. */
  readonly signIn: (account: unknown) => Promise<AiAccountResult>
}

const STILL_LOOKING = 'Vellora is still looking at your AI Accounts. Try again in a moment.'
const CHOICES_UNREADABLE =
  'Vellora could not read the choices kept on this computer, so it did not replace them. Try again in a moment.'
const CHOICE_NOT_KEPT = 'Vellora could not keep that choice on this computer. Try again in a moment.'

export function aiDefaultsFile(dataFolder: string): JsonFile {
  return jsonFile(join(dataFolder, 'ai-defaults.json'))
}

export function createAiAccountKeeper(deps: AiAccountKeeperDeps): AiAccountKeeper {
  const { warn } = createWarnings(deps.logger)
  const published = createObservable<AiAccountsState>({ phase: 'looking' }, error =>
    warn(`A window could not be told about the AI Accounts: ${sentenceOf(error)}`),
  )
  // Each change builds on `kept` as the one before it left it. Two changes side by side could both
  // start from the same choices, and the later write would undo the earlier one.
  const changes = createSerialQueue()
  const looking = createLooking({
    look,
    failed: error => warn(`Could not look at the AI Accounts: ${sentenceOf(error)}`),
    now: deps.now ?? Date.now,
  })
  // Stays undefined until a first look has finished. Later looks replace it whole and never clear
  // it.
  let statuses: AiAccountStatuses | undefined
  // Filled by the first read that works. The file is not read again after that, so edits made to
  // it from outside go unnoticed while the application runs.
  let kept: AiDefaults | undefined

  async function look() {
    // Comes first so that the state published below carries the Member's own choices. A failed
    // read does not stop the look, and the next look tries the file again.
    await keptChoices()
    // `detect` turns a rejection into a status, so trouble with one tool cannot cost the other its
    // answer.
    const [claude, codex] = await Promise.all([detect('claude'), detect('codex')])
    statuses = { claude, codex }
    publish()
  }

  async function detect(account: AiAccount): Promise<AiAccountStatus> {
    try {
      // The `await` matters: without it a rejection would leave this function without passing the
      // `catch`.
      return await deps.detect(account)
    } catch (error) {
      warn(`Could not look at ${AI_APP_NAMES[account]}: ${sentenceOf(error)}`)
      return {
        state: 'could_not_check',
        // The text is formed on each read of `reason`, not when the check failed. Copying the
        // object with a spread would fix the wording at that moment.
        get reason() {
          return t('Vellora could not look at {app}.', { app: AI_APP_NAMES[account] })
        },
      }
    }
  }

  /** Reads the file until that has worked once; `undefined` while it has not. */
  async function keptChoices(): Promise<AiDefaults | undefined> {
    if (kept) return kept
    try {
      const read = parseAiDefaults(await deps.store.read(warn))
      // A change may have been written while this read was under way.
      kept ??= read
    } catch (error) {
      warn(`Could not read the kept AI Account defaults: ${sentenceOf(error)}`)
    }
    // Can hold choices even when this read failed, if another call got them meanwhile.
    return kept
  }

  function publish() {
    // When the file can't be read, windows are shown the built-in choices, but `change` still
    // refuses to write on top of them.
    if (statuses) published.change({ phase: 'ready', statuses, defaults: kept ?? defaultAiDefaults() })
  }

  // Takes a function instead of finished choices, because the new value has to be worked out
  // inside the queue. If the account and then an effort are changed in quick succession, the
  // second call sees the first one's account and keeps it.
  function change(apply: (before: AiDefaults) => AiDefaults): Promise<AiAccountResult> {
    return changes(async () => {
      await looking.start()
      if (!statuses) return failedAnswer(STILL_LOOKING)
      const before = await keptChoices()
      // Falling back to the built-in choices here would overwrite a file that may only be
      // unreadable for the moment.
      if (!before) return failedAnswer(CHOICES_UNREADABLE)
      const next = apply(before)
      try {
        await deps.store.write(next)
      } catch (error) {
        warn(`Could not keep the AI Account defaults: ${sentenceOf(error)}`)
        return failedAnswer(CHOICE_NOT_KEPT)
      }
      // Comes after the write, so a failed write leaves both memory and the published state as
      // they were.
      kept = next
      publish()
      return { ok: true }
    })
  }

  async function setDefaultAccount(value: unknown): Promise<AiAccountResult> {
    const account = parseAiAccount(value)
    if (!account.ok) return failedAnswer(sentences(...account.problems))
    // A known account can still be turned down, with the reason as the answer. `setModelAndEffort`
    // makes no such check, so choices can be kept for an account that is off.
    const whyOff = whyStepsAreOff(account.value)
    return whyOff ? failedAnswer(whyOff) : change(before => ({ ...before, account: account.value }))
  }

  async function setModelAndEffort(value: unknown, typed: unknown): Promise<AiAccountResult> {
    const account = parseAiAccount(value)
    if (!account.ok) return failedAnswer(sentences(...account.problems))
    const checked = checkModelAndEffortChange(account.value, typed)
    if (!checked.ok) return failedAnswer(sentences(...checked.problems))
    // Merges on two levels. A change that holds just an effort keeps that account's Model, the
    // other account's entry and the default account.
    return change(({ choices, ...before }) => ({
      ...before,
      choices: { ...choices, [account.value]: { ...choices[account.value], ...checked.value } },
    }))
  }

  // Stays out of the queue because it touches no choices. It does not alter `statuses` either: the
  // account shows its old state until another look.
  async function signIn(value: unknown): Promise<AiAccountResult> {
    const parsed = parseAiAccount(value)
    if (!parsed.ok) return failedAnswer(sentences(...parsed.problems))
    const account = parsed.value
    await looking.start()
    if (!statuses) return failedAnswer(STILL_LOOKING)
    // The two states below end the call. Others go on to the terminal, so a tool that could not be
    // checked can still be signed in to.
    const { state } = statuses[account]
    if (state === 'connected') {
      return failedAnswer(sentence('{name} is already signed in.', { name: AI_ACCOUNT_NAMES[account] }))
    }
    if (state === 'not_installed') {
      return failedAnswer(sentence('Install {app} first, then check again.', { app: AI_APP_NAMES[account] }))
    }
    try {
      await deps.openSignIn(account)
      return { ok: true }
    } catch (error) {
      warn(`Could not open the ${AI_ACCOUNT_NAMES[account]} sign in: ${sentenceOf(error)}`)
      return failedAnswer(wordingOf(error))
    }
  }

  return {
    ...looking,
    state: published.state,
    onChange: published.onChange,
    // The built-in choices are not stored in `kept`, so the next call tries the file again.
    defaults: async () => (await keptChoices()) ?? defaultAiDefaults(),
    setDefaultAccount,
    setModelAndEffort,
    signIn,
  }
}
