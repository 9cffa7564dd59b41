import { t } from '@vellora/records/core/words.ts'
import type { PageCounts } from '@vellora/records/people/page-settings.ts'
import { useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { Dialog } from '../kit/layers/Dialog.tsx'
import { isNameTyped, pageDeleteFacts } from '../logic/page-settings.ts'
import { useCall } from '../shared/use-call.ts'

type DeletePageDialogProps = {
  readonly pageId: string
  readonly pageName: string
  readonly counts: PageCounts
  readonly onClose: () => void
  readonly onDeleted: () => void
  readonly onRefused: () => void
}

export function DeletePageDialog({
  pageId,
  pageName,
  counts,
  onClose,
  onDeleted,
  onRefused,
}: DeletePageDialogProps) {
  const [typed, setTyped] = useState('')
  const { run, isBusy, problem, clear } = useCall()
  const matches = isNameTyped(typed, pageName)

  async function deletePage() {
    if (!matches) return
    if (await run(() => window.vellora.pageSettings.delete(pageId, pageName))) onDeleted()
    else onRefused()
  }

  return (
    <Dialog
      className="delete-page-dialog"
      title={t('Delete {pageName}?', { pageName })}
      saysBody
      wide
      closeButton
      problem={problem}
      busy={isBusy}
      onClose={onClose}
      onSubmit={() => void deletePage()}
      foot={
        <>
          <Button variant="ghost" disabled={isBusy} onClick={onClose}>
            {t('Keep it')}
          </Button>
          <Button variant="danger" type="submit" disabled={!matches || isBusy}>
            {isBusy ? t('Deleting…') : t('Delete forever')}
          </Button>
        </>
      }
    >
      <ul className="page-facts">
        {pageDeleteFacts(counts).map(fact => (
          <li key={fact}>{fact}</li>
        ))}
      </ul>
      <Field
        label={t("Type the Page's name to confirm")}
        placeholder={pageName}
        dir="auto"
        autoFocus
        autoComplete="off"
        spellCheck={false}
        value={typed}
        onChange={event => {
          setTyped(event.target.value)
          clear()
        }}
      />
    </Dialog>
  )
}
