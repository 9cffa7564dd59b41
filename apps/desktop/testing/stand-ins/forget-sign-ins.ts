import { TOOL_ACCOUNTS } from '@vellora/records/accounts/tool-accounts.ts'
import { createCredentials } from '../../src/runtime/credentials.ts'
import { COMPUTER_ID_KEY, LAST_USERNAME_KEY, SESSION_TOKEN_KEY } from '../../src/session/stored-session.ts'
import { signInKey } from '../../src/tool-accounts/stored-sign-in.ts'

/** Takes out of the system's credential store what a Vellora kept there under a name of its own. */
export async function forgetSignIns(service: string): Promise<void> {
  const { remove } = createCredentials()
  const toolKeys = TOOL_ACCOUNTS.map(id => signInKey({ id }))
  for (const key of [SESSION_TOKEN_KEY, COMPUTER_ID_KEY, LAST_USERNAME_KEY, ...toolKeys]) {
    await remove(service, key).catch(() => {})
  }
}
