/*
 * Shares the first run's record with the screens below it and lets them hide or bring back the
 * setup checklist. The record itself stays with `kept`: `hide` and `show` write a changed copy
 * through `kept.keep`. The only state held here is the toast that follows a hiding.
 */
import { t } from '@vellora/records/core/words.ts'
import type { FirstRun } from '@vellora/records/people/first-run.ts'
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react'
import { Toast } from '../kit/layers/Toast.tsx'
import { useDismissTimer } from '../kit/layers/use-dismiss-timer.ts'
import { MainToast } from '../shared/frame/MainToast.tsx'
import type { FirstRunRecord } from './use-first-run-record.ts'

type FirstRunContext = {
  /**
   * Tells "not read yet" from "no record": `run` can be undefined in both cases, so look here
   * first.
   */
  readonly known: boolean
  readonly run: FirstRun | undefined
  /** Hides the setup checklist. */
  readonly hide: (run: FirstRun) => void
  readonly show: () => void
}

/**
 * What a component outside the provider gets: nothing known, and calls that do nothing.
 */
const Context = createContext<FirstRunContext>({
  known: false,
  run: undefined,
  hide: () => {},
  show: () => {},
})

/** How far the person got in the first run, for every screen of the frame. */
export function useFirstRun(): FirstRunContext {
  return useContext(Context)
}

export function FirstRunProvider({ kept, children }: { kept: FirstRunRecord; children: ReactNode }) {
  // Each hiding is a toast of its own, with its whole time to be read.
  const [hidden, setHidden] = useState<symbol>()
  const timer = useDismissTimer(hidden, () => setHidden(undefined))

  const context = useMemo<FirstRunContext>(
    () => ({
      known: kept.phase === 'ready',
      run: kept.run,
      hide: run => {
        kept.keep({ ...run, checklistHidden: true })
        setHidden(Symbol())
      },
      show: () => {
        if (!kept.run) return
        // Takes the key out instead of setting it to false, so the record looks as it did before
        // it was hidden.
        const { checklistHidden: _, ...run } = kept.run
        kept.keep(run)
        setHidden(undefined)
      },
    }),
    [kept],
  )

  return (
    <Context value={context}>
      {children}
      <MainToast>
        {hidden && (
          <Toast
            {...timer}
            title={t('Checklist hidden')}
            text={t('It comes back from your profile menu.')}
            onDismiss={() => setHidden(undefined)}
          />
        )}
      </MainToast>
    </Context>
  )
}
