import { useEffect } from 'react'
import { pageChangedNotice } from '../shared/change-notices.ts'

/** Raises `pageChangedNotice` for what happens to the person's Pages elsewhere. */
export function usePageChanges(): void {
  useEffect(() => {
    const { home, calendar } = window.vellora
    const stopLive = calendar.onChanged(({ change }) => {
      if (change === 'page' || change === 'channels') pageChangedNotice()
    })
    // Home also knows of a Page that was joined, and of what changed while the service was away.
    let lastPages: string | undefined
    const stopHome = home.onChange(state => {
      const pages = state.phase === 'ready' ? JSON.stringify(state.pages) : lastPages
      if (pages !== lastPages) pageChangedNotice()
      lastPages = pages
    })
    return () => {
      stopLive()
      stopHome()
    }
  }, [])
}
