import { t } from '@vellora/records/core/words.ts'
import type { ManualPlayed } from '@vellora/records/making/manual/manual-making-state.ts'
import { useState } from 'react'

/** Lets the Maker hear or watch what a step made. */
export function StepPlayer({ played: { kind, src } }: { readonly played: ManualPlayed }) {
  const [isBroken, setBroken] = useState(false)
  if (isBroken) return <p className="mk-quiet">{t('Vellora cannot play this file.')}</p>
  const player = {
    src,
    controls: true,
    controlsList: 'nodownload noplaybackrate',
    preload: 'metadata',
    onError: () => setBroken(true),
  } as const
  return kind === 'sound' ? (
    <audio {...player} className="mk-played" aria-label={t('The sound this step made')} />
  ) : (
    <video {...player} className="mk-played" playsInline aria-label={t('The video this step made')} />
  )
}
