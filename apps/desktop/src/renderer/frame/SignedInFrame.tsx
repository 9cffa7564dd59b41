import type { SignedIn } from '@vellora/records/people/session-state.ts'
import { Activity, type ReactNode, Suspense } from 'react'
import { GuideProvider } from '../guides/GuideProvider.tsx'
import { HomeStateProvider } from '../home/home-state.tsx'
import { SignedInUserContext } from '../shared/frame/frame-context.ts'
import { useAutopilotOpen } from '../shared/use-autopilot-open.ts'
import { FirstRunProvider } from '../start/FirstRunProvider.tsx'
import { useFirstRunRecord } from '../start/use-first-run-record.ts'
import { FullScreenProvider } from '../viewer/FullScreenProvider.tsx'
import { Frame } from './Frame.tsx'
import { StartingScreen } from './StartingScreen.tsx'
import { UnsavedKeeper } from './UnsavedKeeper.tsx'

type SignedInFrameProps = {
  readonly session: SignedIn
  /** Shown in the frame's place, which keeps all that was typed in it. */
  readonly instead?: ReactNode
}

/** The frame, inside what every screen in it relies on. */
export function SignedInFrame({ session, instead }: SignedInFrameProps) {
  return (
    <UnsavedKeeper isAway={instead !== undefined}>
      <Activity mode={instead ? 'hidden' : 'visible'}>
        <FrameWithState session={session} />
      </Activity>
      {instead}
    </UnsavedKeeper>
  )
}

function FrameWithState({ session }: { readonly session: SignedIn }) {
  const firstRun = useFirstRunRecord()
  const autopilotOpen = useAutopilotOpen()
  return (
    <FirstRunProvider kept={firstRun}>
      <SignedInUserContext value={session.user}>
        <HomeStateProvider>
          <Suspense fallback={<StartingScreen />}>
            <FullScreenProvider>
              <GuideProvider remember={window.vellora.guides} autopilotOpen={autopilotOpen}>
                <Frame session={session} firstRun={firstRun} />
              </GuideProvider>
            </FullScreenProvider>
          </Suspense>
        </HomeStateProvider>
      </SignedInUserContext>
    </FirstRunProvider>
  )
}
