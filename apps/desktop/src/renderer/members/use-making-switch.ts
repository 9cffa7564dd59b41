import type { PageComputer } from '@vellora/records/accounts/computers.ts'
import { t } from '@vellora/records/core/words.ts'
import type { PagePeople } from '@vellora/records/people/members.ts'
import { useState } from 'react'
import { answered } from '../kit/state/reader.ts'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import type { ReadState } from '../kit/state/use-read.ts'
import { makingSwitchWords } from '../logic/members.ts'
import { runListedAction } from '../shared/listed-action.ts'
import type { ScreenToast } from '../shared/use-screen-toast.tsx'

export type ComputersView = Exclude<ReadState<readonly PageComputer[]>, { phase: 'loading' }>

export type MakingSwitch = {
  readonly computers: ComputersView
  readonly isSaving: boolean
  readonly setMaking: (isOn: boolean) => Promise<void>
}

/** The Page's Computers as shown, and this Computer's "Make Posts" switch. */
export function useMakingSwitch(
  read: ComputersView,
  { pageId, pageName, access }: PagePeople,
  showToast: (toast: ScreenToast) => void,
): MakingSwitch {
  const [computers, setComputers] = useLocalCopy(read)
  const [isSaving, setSaving] = useState(false)

  async function setMaking(isOn: boolean) {
    setSaving(true)
    const answer = await answered(() =>
      runListedAction('set_making_here', { access, name: pageName }, () =>
        window.vellora.computers.setMaking(pageId, isOn),
      ),
    )
    setSaving(false)
    if (answer.ok) {
      const making = answer.value
      setComputers(shown => withMakingHere(shown, making))
      const title = making ? t('Making is on') : t('Making is off')
      showToast({ tone: 'success', title, text: makingSwitchWords(pageName, making) })
    } else showToast({ tone: 'error', title: t('The switch did not change'), text: answer.message })
    read.reload()
  }

  return { computers, isSaving, setMaking }
}

function withMakingHere(view: ComputersView, making: boolean): ComputersView {
  if (view.phase !== 'ready') return view
  return {
    ...view,
    value: view.value.map(computer => (computer.isThis ? { ...computer, making } : computer)),
  }
}
