import { t } from '@vellora/records/core/words.ts'
import { useEffect, useEffectEvent, useState } from 'react'
import { classNames } from '../../kit/class-names.ts'
import './ApprovedStamp.css'

const STAYS_MS = 900
/** For a fade whose end fires no event, as in a hidden window. */
const FADES_WITHIN_MS = 400

type ApprovedStampProps = {
  /** With it the stamp fades after a moment and then calls it; without it the stamp stays. */
  readonly onLanded?: () => void
  readonly className?: string
}

/** Lands in the middle of its positioned parent. */
export function ApprovedStamp({ onLanded, className }: ApprovedStampProps) {
  const [isAway, setAway] = useState(false)
  const landed = useEffectEvent(() => onLanded?.())
  const fades = onLanded !== undefined

  useEffect(() => {
    if (!fades) return
    const timer = isAway
      ? setTimeout(() => landed(), FADES_WITHIN_MS)
      : setTimeout(() => setAway(true), STAYS_MS)
    return () => clearTimeout(timer)
  }, [fades, isAway])

  return (
    <span
      className={classNames('prev-stamp', isAway && 'prev-stamp-away', className)}
      aria-hidden="true"
      onAnimationEnd={isAway ? onLanded : undefined}
    >
      {t('Approved')}
    </span>
  )
}
