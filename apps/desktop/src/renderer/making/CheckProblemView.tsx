import { t } from '@vellora/records/core/words.ts'
import { useState } from 'react'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { postVideoAddress, type VersionRef } from '../shared/posts/media-addresses.ts'
import './CheckProblemView.css'

type CheckProblemProps = {
  readonly words: {
    readonly summary: string
    readonly items: readonly string[]
    readonly where?: string | null
  }
  /** `moments` holds the middle second of each shot. */
  readonly shots?: { readonly ask: VersionRef; readonly moments: readonly number[] } | null
}

const FOLDED_ITEMS = 3
const SHOT_NUMBER = /(?:shot|שוט) (\d+)/i

export function CheckProblemView({ words: { summary, items, where }, shots }: CheckProblemProps) {
  const [showsAll, setShowsAll] = useState(false)
  const shown = [...new Set(showsAll ? items : items.slice(0, FOLDED_ITEMS))]
  return (
    <div className="check-problem">
      <p>{summary}</p>
      {shown.length > 0 && (
        <ul>
          {shown.map(item => {
            const shot = Number(SHOT_NUMBER.exec(item)?.[1])
            const at = shots?.moments[shot - 1]
            return (
              <li key={item}>
                {shots && at !== undefined && <ShotPreview ask={shots.ask} at={at} shot={shot} />}
                {item}
              </li>
            )
          })}
        </ul>
      )}
      {items.length > FOLDED_ITEMS && (
        <Button variant="ghost" size="sm" aria-expanded={showsAll} onClick={() => setShowsAll(!showsAll)}>
          {showsAll ? t('Show fewer') : t('Show all {length}', { length: items.length })}
        </Button>
      )}
      {where && <p className="vl-small">{t('Where: {where}', { where })}</p>}
    </div>
  )
}

type ShotPreviewProps = { readonly ask: VersionRef; readonly at: number; readonly shot: number }

/** A still of a shot, taken from the Version's video. */
export function ShotPreview({ ask, at, shot }: ShotPreviewProps) {
  const [phase, setPhase] = useState<'seeking' | 'shown' | 'failed'>('seeking')
  const [isBig, setBig] = useState(false)
  if (phase === 'failed') return null
  const value = isBig ? t('make the picture smaller') : t('make the picture bigger')
  return (
    <button
      type="button"
      className={classNames('shot-preview', isBig && 'is-big')}
      data-phase={phase}
      aria-label={t('Shot {shot}: {problem}', { shot, problem: value })}
      onClick={() => setBig(!isBig)}
    >
      <video
        src={postVideoAddress(ask)}
        muted
        playsInline
        preload="auto"
        disablePictureInPicture
        disableRemotePlayback
        draggable={false}
        aria-hidden="true"
        tabIndex={-1}
        onLoadedMetadata={({ currentTarget: video }) => {
          video.currentTime = at
        }}
        onSeeked={() => setPhase('shown')}
        onError={() => setPhase('failed')}
      />
    </button>
  )
}
