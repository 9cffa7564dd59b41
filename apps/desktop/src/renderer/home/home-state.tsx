import type { HomeState } from '@vellora/records/home/home-rows.ts'
import { createContext, type ReactNode, use } from 'react'
import { usePushed } from '../kit/state/use-pushed.ts'

const HomeStateContext = createContext<HomeState | undefined>(undefined)

/** Reads Home's state while the frame around it is still being drawn. */
export function HomeStateProvider({ children }: { readonly children: ReactNode }) {
  const { state: read, onChange } = window.vellora.home
  return <HomeStateContext value={usePushed({ read, onChange })}>{children}</HomeStateContext>
}

export const useHomeState = () => use(HomeStateContext)
