/*
 * Turns an unknown value into a user and a password, or into the sentences that tell why it can't.
 * Both fields are read first and then judged apart, so one answer can name a problem with each.
 * Within a field the tests go from empty to too long to control characters, and the first that
 * fails gives the sentence.
 */
import { fieldsOf, isText, type ReadResult, trimmedText, typedText } from '../core/parsed.ts'
import { t } from '../core/words.ts'
import { LAUNCH_FILM_CAPTURE } from './launch-film-capture.ts'

/** The account by which the browser signs in to a Member's product. */
export type DemoSignIn = { readonly user: string; readonly password: string }

/**
 * Tabs and line breaks are in this range, so 'a\tb' is refused. A space is not, so a password of
 * three spaces passes.
 */
const CONTROL = /[\u0000-\u001F\u007F]/

/** Reads a typed sign-in; each field gives at most one sentence, the user first. */
export function parseDemoSignIn(typed: unknown): ReadResult<DemoSignIn> {
  const fields = fieldsOf(typed)
  const user = trimmedText(fields.user)
  // Not trimmed like the user: spaces at the ends can be part of a password, and a sign-in without
  // them would fail.
  const password = typedText(fields.password)
  // A field with nothing wrong gives undefined, which the filter drops; what is left keeps the
  // order of the array.
  const problems = [userProblem(user), passwordProblem(password)].filter(isText)
  return problems.length > 0 ? { ok: false, problems } : { ok: true, value: { user, password } }
}

function userProblem(user: string): string | undefined {
  const max = LAUNCH_FILM_CAPTURE.userChars
  if (user === '') return t("Type the demo sign-in's user: an email or a username.")
  if (user.length > max) return t('The user is over {max} characters.', { max })
  return CONTROL.test(user) ? t('The user has a character that cannot be typed into a form.') : undefined
}

function passwordProblem(password: string): string | undefined {
  const max = LAUNCH_FILM_CAPTURE.passwordChars
  if (password === '') return t("Type the demo sign-in's password.")
  if (password.length > max) return t('The password is over {max} characters.', { max })
  return CONTROL.test(password)
    ? t('The password has a character that cannot be typed into a form.')
    : undefined
}
