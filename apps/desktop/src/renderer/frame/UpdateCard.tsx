import type { UpdateOffer } from '@vellora/records/core/update-offer.ts'
import { t } from '@vellora/records/core/words.ts'
import { useId, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { usePushed } from '../kit/state/use-pushed.ts'
import { MainToast } from '../shared/frame/MainToast.tsx'
import './UpdateCard.css'

/** Asks the person whether to put a newer version in, as soon as one is ready. */
export function UpdateCardHost() {
  const { read, onChanged } = window.vellora.updates
  const offer = usePushed({ read, onChange: onChanged })
  const [isBusy, setBusy] = useState(false)

  const accept = async () => {
    if (isBusy) return
    setBusy(true)
    const answer = await window.vellora.updates.accept().catch(() => undefined)
    if (answer !== 'restarting') setBusy(false)
  }
  const decline = () => {
    if (!isBusy) window.vellora.updates.decline().catch(() => {})
  }

  return (
    <MainToast>
      {offer?.asking && offer.newVersion !== undefined && (
        <UpdateCard offer={offer} busy={isBusy} onYes={accept} onLater={decline} />
      )}
    </MainToast>
  )
}

type UpdateCardProps = {
  readonly offer: UpdateOffer
  readonly busy: boolean
  readonly onYes: () => void
  readonly onLater: () => void
}

export function UpdateCard({ offer, busy, onYes, onLater }: UpdateCardProps) {
  const id = useId()
  const version = offer.newVersion ?? ''
  const waits = offer.waitingForPosts
  return (
    <div
      className="update-card"
      role="dialog"
      aria-modal="false"
      aria-labelledby={`${id}-title`}
      aria-describedby={`${id}-text`}
    >
      <Icon name="download" size={18} />
      <div>
        <h3 id={`${id}-title`}>{waits ? t('Updating after this Post') : t('Update Vellora?')}</h3>
        <p id={`${id}-text`}>
          {waits
            ? t(
                'Version {version} goes in as soon as the Post being made is done. Vellora restarts by itself.',
                { version },
              )
            : t('Version {version} is ready. Vellora restarts to put it in, which takes a few seconds.', {
                version,
              })}
        </p>
        {!waits && (
          <div className="update-buttons">
            <Button variant="primary" size="sm" aria-disabled={busy} onClick={onYes}>
              {busy ? t('Updating') : t('Yes, update')}
            </Button>
            <Button variant="ghost" size="sm" aria-disabled={busy} onClick={onLater}>
              {t('Later')}
            </Button>
          </div>
        )}
      </div>
    </div>
  )
}
