import { type PageScope, pageScopeOf } from '@vellora/records/people/page-choices.ts'
import { startTransition, useCallback, useRef, useState } from 'react'
import { useRead } from '../kit/state/use-read.ts'
import type { SectionId } from '../logic/sections.ts'
import { PAGE_CHANGED, pageChangedNotice } from '../shared/change-notices.ts'
import type { Frame, ScreenTarget } from '../shared/frame/frame-context.ts'
import { useUnsavedGuard } from '../shared/frame/unsaved-edits.ts'
import { usePageChanges } from './use-page-changes.ts'
import { usePageChoice } from './use-page-choice.ts'

type FrameState = {
  readonly frame: Frame
  /** Once it is known which Page the screens are to show. */
  readonly isReady: boolean
  /** Whether the section shows and no other one is on its way. */
  readonly staysOn: (section: SectionId) => boolean
}

/** The frame's state, with what it offers to its screens. */
export function useFrameState(userId: string): FrameState {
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
  /** The section asked for last, also while the one before it still shows. */
  const asked = useRef(place.section)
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
    asked.current = section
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
    asked.current = 'home'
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
    choose: next => void go(asked.current, undefined, next),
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
  return {
    frame,
    isReady: isKnown && pages.phase !== 'loading',
    staysOn: section => section === place.section && section === asked.current,
  }
}
