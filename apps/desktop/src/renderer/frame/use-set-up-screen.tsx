/*
 * Picks what stands in the frame's place: the starting screen, the first-run wizard, the screen
 * for another Page, or nothing. The choice is made anew on each render from the first-run record,
 * the Pages and three flags. Two of the flags are latches that go from false to true and never
 * back, so a later reload or loss of access cannot undo them.
 */
import { type ReactNode, startTransition, useState } from 'react'
import { needsFirstRun } from '../logic/first-run.ts'
import { pageChangedNotice } from '../shared/change-notices.ts'
import type { Frame } from '../shared/frame/frame-context.ts'
import { useUnsavedGuard } from '../shared/frame/unsaved-edits.ts'
import type { FirstRunRecord } from '../start/use-first-run-record.ts'
import { StartingScreen } from './StartingScreen.tsx'
import { AnotherPageScreen, FirstRunWizard } from './screens.ts'

type SetUp = {
  /** The wizard or "New Page", which take the frame's place; `undefined` when the frame shows. */
  readonly setUpScreen: ReactNode
  readonly openNewPage: () => Promise<void>
}

export function useSetUpScreen(
  { pages, openScreen }: Frame,
  firstRun: FirstRunRecord,
  username: string,
): SetUp {
  const [isMakingPage, setMakingPage] = useState(false)
  const { ask } = useUnsavedGuard()
  // Latched: losing the Manager's access later must not bring the wizard over the person's work.
  const [wasSetUp, setWasSetUp] = useState(false)
  // A record that was read but holds no run counts as not done, because `undefined !== 'done'`.
  const mayNeedWizard = !wasSetUp && firstRun.isRead && firstRun.run?.step !== 'done'
  // Set during render, so React renders again before it draws the wizard; `!wasSetUp` keeps this
  // from looping.
  if (mayNeedWizard && pages.phase === 'ready' && !needsFirstRun(firstRun.run, pages.value)) setWasSetUp(true)
  // Latched: a failed read of the Pages goes back to loading when it is tried again.
  const [isDecided, setDecided] = useState(false)
  // If no wizard is in question, the Pages are not waited for. Otherwise a failed read of them
  // also decides, and `screen` then passes over the wizard.
  if (!isDecided && firstRun.phase === 'ready' && (!mayNeedWizard || pages.phase !== 'loading'))
    setDecided(true)

  function screen(): ReactNode {
    if (!isDecided) return <StartingScreen />
    if (mayNeedWizard && pages.phase === 'ready') {
      return (
        <FirstRunWizard
          kept={firstRun.run}
          pages={pages.value}
          username={username}
          onChange={firstRun.keep}
          onPageMade={pageChangedNotice}
          onFinished={({ pageId, pipelineId }, opensPipeline) =>
            opensPipeline ? openScreen('pipelines', { pageId, pipelineId }) : openScreen('home', { pageId })
          }
        />
      )
    }
    if (!isMakingPage) return undefined
    return (
      <AnotherPageScreen
        pages={pages.phase === 'ready' ? pages.value : []}
        username={username}
        onMade={pageChangedNotice}
        onCancel={() => setMakingPage(false)}
        onOpen={pageId => {
          openScreen('home', { pageId })
          setMakingPage(false)
        }}
      />
    )
  }

  async function openNewPage() {
    // The transition starts after the `await`, since React does not carry one across it. A refusal
    // leaves the frame as it was.
    if (await ask('app')) startTransition(() => setMakingPage(true))
  }

  return { setUpScreen: screen(), openNewPage }
}
