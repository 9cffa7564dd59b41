import { t } from '@vellora/records/core/words.ts'
import type { ManualPlayable } from '@vellora/records/making/manual/manual-making-state.ts'
import { useState } from 'react'
import { ManualVideoPlayer } from './ManualVideoPlayer.tsx'

/** Lets the Maker hear or watch what a step made. */
export function StepPlayer({ played: { kind, src } }: { readonly played: ManualPlayable }) {
  const [isBroken, setBroken] = useState(false)
  if (kind === 'video')
    return <ManualVideoPlayer video={{ src, poster: null }} name={t('The video this step made')} />
  if (isBroken) return <p className="mk-quiet">{t('Vellora cannot play this sound.')}</p>
  return (
    // biome-ignore lint/a11y/useMediaCaption: what was just made has no captions
    <audio
      className="mk-played"
      src={src}
      controls
      controlsList="nodownload noplaybackrate"
      preload="metadata"
      aria-label={t('The sound this step made')}
      onError={() => setBroken(true)}
    />
  )
}
