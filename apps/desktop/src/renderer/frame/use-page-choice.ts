import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { ALL_PAGES, type PageScope, pageScopeOf } from '@vellora/records/people/page-choices.ts'
import { useEffect, useMemo, useState } from 'react'
import { rememberedAnswer } from '../kit/state/reader.ts'
import { PAGE_CHOICE } from '../shared/frame/first-reads.ts'

/** Which Page the frame shows. This Computer remembers the person's last choice. */
export function usePageChoice(pages: readonly MyPage[]) {
  const [chosen, setChosen] = useState<PageScope | undefined>(() => rememberedAnswer(PAGE_CHOICE))

  useEffect(() => {
    // A choice made while the last one is still being read is the newer one.
    const show = (kept = ALL_PAGES) => setChosen(now => now ?? kept)
    window.vellora.pageChoice.read().then(show, () => show())
  }, [])

  const choose = (scope: PageScope) => {
    setChosen(scope)
    window.vellora.pageChoice.remember(scope).catch(() => {})
  }
  const scope = useMemo(() => shownScope(chosen ?? ALL_PAGES, pages), [chosen, pages])
  return { scope, isKnown: chosen !== undefined, choose }
}

/** The choice, as far as its Page is still there. A single Page needs no choosing. */
export function shownScope(chosen: PageScope, pages: readonly MyPage[]): PageScope {
  const [first, ...others] = pages
  if (first && others.length === 0) return pageScopeOf(first.id)
  return chosen.kind === 'page' && pages.some(page => page.id === chosen.pageId) ? chosen : ALL_PAGES
}
