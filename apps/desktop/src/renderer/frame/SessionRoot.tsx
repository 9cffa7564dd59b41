import type { SessionState } from '@vellora/records/people/session-state.ts'
import { Suspense } from 'react'
import { GuideProvider } from '../guides/GuideProvider.tsx'
import { useAutopilotOpen } from '../shared/use-autopilot-open.ts'
import { SignedOutScreen } from '../start/SignedOutScreen.tsx'
import { useFirstRunRecord } from '../start/use-first-run-record.ts'
import { FullScreenProvider } from '../viewer/FullScreenProvider.tsx'
import { FirstRunProvider } from './FirstRunProvider.tsx'
import { Frame } from './Frame.tsx'
import { SignedInUserContext } from './frame-context.ts'
import { StartingScreen } from './StartingScreen.tsx'
import { UnreachableScreen } from './UnreachableScreen.tsx'
import { UnsavedKeeper } from './UnsavedKeeper.tsx'
import { WindowStrip } from './WindowStrip.tsx'

export type SignedIn = Extract<SessionState, { phase: 'signed_in' }>

/** What the window shows, by who is signed in on this Computer. */
export function SessionRoot({ session }: { readonly session: SessionState }) {
  switch (session.phase) {
    case 'starting':
      return <StartingScreen />
    case 'signed_out':
      return (
        <SignedOutScreen
          signedInBefore={session.signedInBefore === true}
          lastUsername={session.lastUsername}
        />
      )
    case 'signed_in':
      // Another person's frame starts from nothing.
      return <SignedInFrame key={session.user.id} session={session} />
    case 'unreachable':
      return (
        <>
          <WindowStrip />
          <UnreachableScreen />
        </>
      )
  }
}

/** The frame, inside what every screen in it relies on. */
export function SignedInFrame({ session }: { readonly session: SignedIn }) {
  const firstRun = useFirstRunRecord()
  const autopilotOpen = useAutopilotOpen()
  return (
    <UnsavedKeeper>
      <FirstRunProvider kept={firstRun}>
        <SignedInUserContext value={session.user}>
          <Suspense fallback={<StartingScreen />}>
            <FullScreenProvider>
              <GuideProvider remember={window.vellora.guides} autopilotOpen={autopilotOpen}>
                <Frame session={session} firstRun={firstRun} />
              </GuideProvider>
            </FullScreenProvider>
          </Suspense>
        </SignedInUserContext>
      </FirstRunProvider>
    </UnsavedKeeper>
  )
}
