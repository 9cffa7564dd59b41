import type { LookAnswer, UpdateOffer } from '@vellora/records/core/update-offer.ts'
import { t } from '@vellora/records/core/words.ts'
import { useState } from 'react'
import { Button, type ButtonProps } from '../kit/controls/Button.tsx'
import { Row } from '../kit/display/Row.tsx'
import { Toast } from '../kit/layers/Toast.tsx'
import { usePushed } from '../kit/state/use-pushed.ts'
import { MainToast } from '../shared/frame/MainToast.tsx'
import { usePending } from './use-pending.ts'

export function UpdatesRow() {
  const { updates } = window.vellora
  const offer = usePushed({ read: updates.read, onChange: updates.onChanged })
  const { pending, run } = usePending<'look'>()
  const [outcome, setOutcome] = useState<LookAnswer>()
  const [foundNothing, setFoundNothing] = useState(false)

  async function look() {
    setOutcome(undefined)
    setFoundNothing(false)
    try {
      if (offer?.phase === 'ready') return void (await updates.accept())
      const answer = await updates.check()
      setOutcome(answer)
      setFoundNothing(answer === 'none')
    } catch {
      setOutcome('failed')
    }
  }

  const isNews = foundNothing || offer?.phase === 'ready'
  return (
    <Row
      title={offer ? t('Vellora {version}', { version: offer.version }) : t('Updates')}
      note={<span role={isNews ? 'status' : undefined}>{statusLine(offer, foundNothing)}</span>}
    >
      <Button
        size="sm"
        {...buttonFor(offer, pending.has('look'), foundNothing)}
        onClick={() => void run(['look'], look)}
      />
      <MainToast>
        {outcome && (
          <Toast {...outcomeToast(outcome, offer?.newVersion)} onDismiss={() => setOutcome(undefined)} />
        )}
      </MainToast>
    </Row>
  )
}

function statusLine(offer: UpdateOffer | undefined, foundNothing: boolean): string {
  if (offer?.phase === 'ready')
    return t('Version {version} is ready to put in.', { version: offer.newVersion ?? '' })
  if (foundNothing && offer?.phase !== 'downloading') return t('You have the newest version')
  return t('Vellora looks for a newer version every few hours, and asks you before it updates.')
}

function buttonFor(offer: UpdateOffer | undefined, isLooking: boolean, foundNothing: boolean): ButtonProps {
  if (offer?.phase === 'ready') return { children: t('Update now'), variant: 'primary', icon: 'download' }
  if (isLooking) return { children: t('Looking'), 'aria-disabled': true }
  if (offer?.phase === 'downloading') return { children: t('Downloading'), 'aria-disabled': true }
  if (foundNothing) return { children: t('Up to date'), icon: 'checkCircle' }
  return { children: t('Check for updates') }
}

function outcomeToast(outcome: LookAnswer, version: string | undefined) {
  if (outcome === 'none') return { tone: 'success', title: t('You have the newest version') } as const
  if (outcome === 'failed') {
    return {
      tone: 'error',
      title: t('Vellora could not look for updates'),
      text: t('Check that this computer is online, and try again.'),
    } as const
  }
  const title = version ? t('Downloading version {version}', { version }) : t('A new version is downloading')
  return { tone: 'info', title, text: t('Vellora asks you when it is ready to put in.') } as const
}
