import { HOME } from '../home/home-state.tsx'
import { readAhead } from '../kit/state/reader.ts'
import { FIRST_RUN } from '../start/use-first-run-record.ts'
import { myPages } from './use-frame-state.ts'
import { PAGE_CHOICE } from './use-page-choice.ts'

/** A service that takes longer is waited for by the frame, which then says so. */
const LONGEST_WAIT_MS = 150

/** Reads what Home can't be shown without. The first frame is then drawn once and whole, not again for each answer. */
export async function readFirst(userId: string): Promise<void> {
  const reads = [readAhead(HOME), readAhead(myPages(userId)), readAhead(PAGE_CHOICE), readAhead(FIRST_RUN)]
  await Promise.race([Promise.all(reads), new Promise(resolve => setTimeout(resolve, LONGEST_WAIT_MS))])
}
