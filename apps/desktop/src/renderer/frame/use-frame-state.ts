import { type PageScope, pageScopeOf } from '@vellora/records/people/page-choices.ts'
import { startTransition, useCallback, useState } from 'react'
import { useRead } from '../kit/state/use-read.ts'
import { PAGE_CHANGED, pageChangedNotice } from '../shared/change-notices.ts'
import type { Frame, ScreenTarget } from './frame-context.ts'
import type { SectionId } from './sections.ts'
import { useUnsavedGuard } from './unsaved-edits.ts'
import { usePageChanges } from './use-page-changes.ts'
import { usePageChoice } from './use-page-choice.ts'

/** Holds what the frame offers its screens. `isReady` once it is known which Page they are to show. */
export function useFrameState(userId: string): { readonly frame: Frame; readonly isReady: boolean } {
  const pages = useRead(window.vellora.library.pages, userId, {
    refreshOnFocus: true,
    refreshOn: PAGE_CHANGED,
  })
  usePageChanges()
  const listed = pages.phase === 'ready' ? pages.value : []
  const { scope, isKnown, choose } = usePageChoice(listed)
  const [place, setPlace] = useState<Pick<Frame, 'section' | 'target'>>({
    section: 'home',
    target: undefined,
  })
  const [chat, setChat] = useState<Frame['chat']>()
  const [shownPipeline, setShownPipeline] = useState<Frame['shownPipeline']>()
  const [pipelinesMade, setPipelinesMade] = useState(0)
  const [gonePage, setGonePage] = useState<Frame['gonePage']>()
  const { ask } = useUnsavedGuard()

  async function go(section: SectionId, target: ScreenTarget | undefined, next: PageScope | undefined) {
    if (!(await ask('section'))) return
    // A Page that was just made or joined.
    const isUnlisted = next?.kind === 'page' && !listed.some(page => page.id === next.pageId)
    if (isUnlisted && pages.phase !== 'loading') pages.reload()
    // As a transition, the last screen stays until the next one's code has loaded.
    startTransition(() => {
      if (next) choose(next)
      setPlace({ section, target })
    })
  }

  const notePageGone: Frame['notePageGone'] = gone => {
    setGonePage(gone)
    if (!gone) return
    pageChangedNotice()
    // Without asking: an unsaved edit has no Page to be saved to.
    startTransition(() => setPlace({ section: 'home', target: undefined }))
  }

  // Screens call these two from effects.
  const showingPipeline = useCallback<Frame['showingPipeline']>((id, name = '') => {
    // As a transition, the Pipeline shows before the whole frame is drawn again.
    startTransition(() => setShownPipeline(id === null ? undefined : { id, name }))
  }, [])
  const notePipelinesMade = useCallback(() => setPipelinesMade(count => count + 1), [])
  const openChatOn: Frame['openChatOn'] = subject => setChat({ subject })

  const frame: Frame = {
    ...place,
    pages,
    scope,
    page: scope.kind === 'page' ? listed.find(page => page.id === scope.pageId) : undefined,
    choose: next => void go(place.section, undefined, next),
    openScreen: (section, target) =>
      void go(section, target && { ...target }, target?.pageId ? pageScopeOf(target.pageId) : undefined),
    chat,
    openChatOn,
    closeChat: () => setChat(undefined),
    planPipelines: page => openChatOn({ kind: 'plan', page }),
    shownPipeline,
    showingPipeline,
    pipelinesMade,
    notePipelinesMade,
    gonePage,
    notePageGone,
  }
  return { frame, isReady: isKnown && pages.phase !== 'loading' }
}
