import type { HomeState } from '@vellora/records/home/home-rows.ts'
import { accessAtLeast, type MemberAccess } from '@vellora/records/people/page.ts'
import { ALL_PAGES } from '@vellora/records/people/page-choices.ts'
import { answered, readAhead, rememberedAnswer } from '../../kit/state/reader.ts'
import { TIPS_ACCESS } from '../../logic/tips-access.ts'
import { forgetWithPerson } from '../person-stores.ts'
import { createPageReads } from './page-reads.ts'

/** Home and the agent's button ask for the same, and a change of one Page leaves the others as they were. */
const pipelineLists = createPageReads(pageId => answered(() => window.vellora.pipelines.list(pageId)))
forgetWithPerson(pipelineLists.forget)

/** A service that takes longer is waited for by the frame, which then says so. */
const LONGEST_WAIT_MS = 150

export const HOME = {
  ask: async () => ({ ok: true, value: await window.vellora.home.state() }) as const,
  key: '',
  remember: 'home',
}

export const PAGE_CHOICE = {
  ask: async () => ({ ok: true, value: (await window.vellora.pageChoice.read()) ?? ALL_PAGES }) as const,
  key: '',
  remember: 'page-choice',
}

export const FIRST_RUN = {
  ask: async () => ({ ok: true, value: { run: await window.vellora.firstRun.read() } }) as const,
  key: '',
  remember: 'first-run',
}

export function myPages(userId: string) {
  return { ask: window.vellora.library.pages, key: userId, remember: 'my-pages' }
}

/** What the tips on these Pages are made of. */
export function tipFacts(pages: readonly { readonly id: string; readonly access: MemberAccess }[]) {
  const asked = pages.filter(page => accessAtLeast(page.access, TIPS_ACCESS)).map(page => page.id)
  return { ask: () => readTips(asked), key: asked.join(' '), remember: 'home.tips' }
}

/**
 * Asks what Home can't be shown without, so that the first frame is drawn once and whole, not again for each answer.
 * Resolves when all is asked; `answered` when all is there, or has taken too long.
 */
export async function askFirst(userId: string): Promise<{ readonly answered: Promise<unknown> }> {
  const tooLong = new Promise(resolve => setTimeout(resolve, LONGEST_WAIT_MS))
  const frame = [readAhead(myPages(userId)), readAhead(FIRST_RUN)]
  await Promise.all([readAhead(HOME), readAhead(PAGE_CHOICE)])
  // The cards wait for the tip above them.
  const tips = readAhead(tipFacts(shownPages(rememberedAnswer(HOME))))
  return { answered: Promise.race([Promise.all([...frame, tips]), tooLong]) }
}

/** All of them, if the chosen one is gone. */
function shownPages(home: HomeState | undefined) {
  const scope = rememberedAnswer(PAGE_CHOICE)
  const pages = home?.phase === 'ready' ? home.pages : []
  const chosen = pages.filter(({ id }) => scope?.kind === 'page' && id === scope.pageId)
  return chosen.length > 0 ? chosen : pages
}

/** Never fails: what can't be read gives no tips. */
async function readTips(pageIds: readonly string[]) {
  const { tips } = window.vellora
  const [answers, lists] = await Promise.all([
    pageIds.length > 0 ? tips.answered().catch(() => ({})) : {},
    Promise.all(pageIds.map(pipelinesOf)),
  ])
  return {
    ok: true,
    value: { answers, lists: lists.flatMap(list => (list.ok ? [list.value] : [])) },
  } as const
}

let isFollowing = false

function pipelinesOf(pageId: string) {
  if (!isFollowing) {
    isFollowing = true
    window.vellora.calendar.onChanged(({ pageId, change }) => {
      if (change === 'posts' || change === 'pipelines') pipelineLists.changed(pageId)
    })
  }
  return pipelineLists.read(pageId)
}
