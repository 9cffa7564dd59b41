import type { MyPage } from '@vellora/records/people/my-pages.ts'
import type { PageScope } from '@vellora/records/people/page-choices.ts'
import type { User } from '@vellora/records/people/user.ts'
import { createContext, useContext } from 'react'
import type { ReadState } from '../kit/use-read.ts'

/** What the frame offers to the screens in it. */
export type Frame = {
  readonly pages: ReadState<readonly MyPage[]>
  /** The Page, or all Pages, that the screens are to show. */
  readonly scope: PageScope
  /** Asks about unsaved edits first. */
  readonly choose: (scope: PageScope) => void
}

export const FrameContext = createContext<Frame | undefined>(undefined)
export const SignedInUserContext = createContext<User | undefined>(undefined)

export function useFrame(): Frame {
  return given(useContext(FrameContext))
}

/** The person whose frame this is. */
export function useSignedInUser(): User {
  return given(useContext(SignedInUserContext))
}

function given<Value>(value: Value | undefined): Value {
  if (value === undefined) throw new Error('Only a screen of the signed-in frame may ask for this.')
  return value
}
