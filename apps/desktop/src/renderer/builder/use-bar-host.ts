import { createContext, useContext } from 'react'
import { useBarHosts } from '../kit/layers/bar-hosts.ts'

/** Whether the tab around is the one that is shown. */
export const ShownTabContext = createContext(true)

/** Where a tab's unsaved edit is saved: in the sheet over it, or else on the screen. Another tab's sheets are not its own. */
export function useBarHost(): HTMLElement | undefined {
  const isShown = useContext(ShownTabContext)
  return useBarHosts().at(isShown ? -1 : 0)
}
