import { HOME } from '../home/home-state.tsx'
import { homeTips } from '../home/use-home-tip.ts'
import { readAhead, rememberedAnswer } from '../kit/state/reader.ts'
import { FIRST_RUN } from '../start/use-first-run-record.ts'
import { myPages } from './use-frame-state.ts'
import { PAGE_CHOICE } from './use-page-choice.ts'

/** A service that takes longer is waited for by the frame, which then says so. */
const LONGEST_WAIT_MS = 150

/** Reads what Home can't be shown without. The first frame is then drawn once and whole, not again for each answer. */
export async function readFirst(userId: string): Promise<void> {
  const frame = Promise.all([readAhead(myPages(userId)), readAhead(FIRST_RUN)])
  const home = Promise.all([readAhead(HOME), readAhead(PAGE_CHOICE)]).then(readTips)
  const tooLong = new Promise(resolve => setTimeout(resolve, LONGEST_WAIT_MS))
  await Promise.race([Promise.all([frame, home]), tooLong])
}

/** The cards wait for the tip above them. */
async function readTips(): Promise<void> {
  const [home, scope] = [rememberedAnswer(HOME), rememberedAnswer(PAGE_CHOICE)]
  if (home?.phase !== 'ready') return
  await readAhead(homeTips(home.pages.filter(({ id }) => scope?.kind !== 'page' || id === scope.pageId)))
}
