import { useRef, useState } from 'react'

/** Signing out, one try at a time. Once it is done the session changes, and another screen comes. */
export function useSignOut(mayLeave: () => Promise<boolean> = async () => true) {
  const [state, setState] = useState<'idle' | 'running' | 'failed'>('idle')
  const isRunning = useRef(false)

  async function signOut() {
    if (isRunning.current) return
    isRunning.current = true
    setState('running')
    try {
      if (await mayLeave()) await window.vellora.session.signOut()
      setState('idle')
    } catch {
      setState('failed')
    } finally {
      isRunning.current = false
    }
  }

  return { signOut, isRunning: state === 'running', hasFailed: state === 'failed' }
}
