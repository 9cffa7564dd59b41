import { FORGOT_PASSWORD_PATH } from '@vellora/records/people/password-reset.ts'

/** The online service's page for a forgotten password. */
export function forgotPasswordUrl(onlineAddress: string | undefined): string | undefined {
  return onlineAddress === undefined ? undefined : onlineAddress + FORGOT_PASSWORD_PATH
}
