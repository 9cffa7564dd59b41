import type { SessionState } from '@vellora/records/people/session-state.ts'
import { Suspense } from 'react'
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

export type SignedIn = Extract<SessionState, { phase: 'signed_in' }>

/** The frame, inside what every screen in it relies on. */
export function SignedInFrame({ session }: { readonly session: SignedIn }) {
  const firstRun = useFirstRunRecord()
  const autopilotOpen = useAutopilotOpen()
  return (
    <UnsavedKeeper>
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
    </UnsavedKeeper>
  )
}
