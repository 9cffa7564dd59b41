import { askAction } from '@vellora/records/actions/action-asking.ts'
import { wordsLanguage } from '@vellora/records/core/words.ts'
import type { MemberAccess } from '@vellora/records/people/page.ts'
import type { WindowCallAnswer } from '@vellora/records/window/window-call.ts'

/** The Page as the person sees it; neither for what concerns this Computer only. */
export type ActionPage = {
  readonly access?: MemberAccess
  readonly name?: string
  readonly isMaker?: boolean
}

/** Runs a change of the Action list, refused in the list's own words when the person's access does not reach it. */
export async function runListedAction<Value>(
  name: string,
  { access, name: pageName, isMaker }: ActionPage,
  call: () => Promise<WindowCallAnswer<Value>>,
): Promise<WindowCallAnswer<Value>> {
  const asking = askAction(name, { access, pageName, isMaker }, wordsLanguage())
  return asking.may ? call() : { ok: false, message: asking.sentence, retryable: false }
}
