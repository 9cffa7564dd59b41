import { type DemoSignIn, parseDemoSignIn } from '@vellora/records/launch-film/demo-sign-in.ts'
import { parseProductAddress } from '@vellora/records/launch-film/product-address.ts'

/** An empty field has no problem. */
export function productAddressProblem(typed: string): string | undefined {
  if (typed.trim() === '') return undefined
  const read = parseProductAddress(typed)
  return read.ok ? undefined : read.problems.join(' ')
}

/** An empty form has no problem. */
export function demoSignInProblem(typed: DemoSignIn): string | undefined {
  if (typed.user === '' && typed.password === '') return undefined
  const read = parseDemoSignIn(typed)
  return read.ok ? undefined : read.problems.join(' ')
}
