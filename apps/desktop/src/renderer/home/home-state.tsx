import type { HomeState } from '@vellora/records/home/home-rows.ts'
import { createContext, type ReactNode, use } from 'react'
import { rememberedAnswer } from '../kit/state/reader.ts'
import { usePushed } from '../kit/state/use-pushed.ts'
import { HOME } from '../shared/frame/first-reads.ts'

const HomeStateContext = createContext<HomeState | undefined>(undefined)

/** Reads Home's state while the frame around it is still being drawn, unless it was read ahead. */
export function HomeStateProvider({ children }: { readonly children: ReactNode }) {
  const { state: read, onChange } = window.vellora.home
  const state = usePushed({ read, onChange }, '', rememberedAnswer(HOME))
  return <HomeStateContext value={state}>{children}</HomeStateContext>
}

export const useHomeState = () => use(HomeStateContext)
