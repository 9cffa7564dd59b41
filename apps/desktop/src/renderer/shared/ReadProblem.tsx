import { t } from '@vellora/records/core/words.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Notice } from '../kit/display/Notice.tsx'

export type FailedRead = {
  readonly message: string
  readonly retryable: boolean
  readonly reload: () => void
}

/** A failed read where there is no room for a box. */
export function ReadProblem({ read, role }: { readonly read: FailedRead; readonly role?: 'status' }) {
  const retry = (
    <Button variant="ghost" size="sm" onClick={read.reload}>
      {t('Try again')}
    </Button>
  )
  return (
    <Notice tone="failed" role={role ?? 'alert'} action={read.retryable && retry}>
      {read.message}
    </Notice>
  )
}
