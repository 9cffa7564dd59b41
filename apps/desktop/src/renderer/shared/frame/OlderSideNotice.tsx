import { OLDER_SIDE_TEXTS, type OlderSide } from '@vellora/records/core/online-version.ts'
import { t } from '@vellora/records/core/words.ts'
import { Notice } from '../../kit/display/Notice.tsx'

/** Why nothing is made here, while the application and the online service don't understand each other. */
export function OlderSideNotice({ older }: { readonly older: OlderSide | undefined }) {
  if (!older) return null
  return (
    <Notice className="older-side" tone="approval" icon="alert" role="status">
      {t(OLDER_SIDE_TEXTS[older])}
    </Notice>
  )
}
