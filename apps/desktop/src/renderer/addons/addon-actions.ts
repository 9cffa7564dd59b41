import { isKeyToolAccount, TOOL_ACCOUNTS } from '@vellora/records/accounts/tool-accounts.ts'
import type { AddonEntry } from '@vellora/records/addons/addon-entry.ts'
import type { InstallAnswer } from '@vellora/records/addons/install-standings.ts'
import { isOneOf } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import { runListedAction } from '../shared/listed-action.ts'

export type CardActionResult =
  { readonly began: true } | { readonly began: false; readonly title?: string; readonly words: string }

type JobKind = 'install' | 'update' | 'remove'

export type AddonCardActions = Readonly<Record<JobKind, (entry: AddonEntry) => Promise<CardActionResult>>>

/** Each answers at once whether its job began; how it goes on shows in the installer's state. */
export function addonCardActions(
  installs: Readonly<Record<JobKind, (id: string) => Promise<InstallAnswer>>>,
): AddonCardActions {
  async function start(kind: JobKind, { id }: AddonEntry, title?: string): Promise<CardActionResult> {
    const asked = await runListedAction(`${kind}_addon`, {}, async () => ({
      ok: true,
      value: await installs[kind](id),
    })).catch((error: unknown) => ({ ok: false, message: couldNotAsk(error) }) as const)
    if (!asked.ok) return { began: false, title, words: asked.message }
    return asked.value.began ? asked.value : { began: false, title, words: asked.value.words }
  }

  return {
    install: entry => start('install', entry),
    update: entry => start('update', entry, t('Not updated')),
    remove: entry => start('remove', entry, t('Not removed')),
  }
}

/** Ends when the sign-in in the browser does. */
export async function signInFromAddonCard({ name, account }: AddonEntry): Promise<CardActionResult> {
  if (!isOneOf(TOOL_ACCOUNTS, account) || isKeyToolAccount(account)) {
    const words = t('Signing in to {name} is not in this version of Vellora yet. Nothing was changed.', {
      name,
    })
    return { began: false, words }
  }
  const answer = await window.vellora.toolAccounts
    .signIn(account)
    .catch((error: unknown) => ({ ok: false, message: couldNotAsk(error) }) as const)
  return answer.ok ? { began: true } : { began: false, title: t('Could not sign in'), words: answer.message }
}

function couldNotAsk(error: unknown): string {
  return t('Vellora could not ask: {problem}', {
    problem: error instanceof Error ? error.message : String(error),
  })
}
