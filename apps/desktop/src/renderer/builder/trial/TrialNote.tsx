import { t } from '@vellora/records/core/words.ts'
import { useEffect, useEffectEvent, useState } from 'react'
import type { TrialNoteWords } from '../../logic/pipelines/go-live.ts'

/** For a leaving note whose animation never ends, as in a hidden tab. */
const GONE_AT_LATEST_MS = 600

type Turn = { readonly shown?: TrialNoteWords; readonly previous?: TrialNoteWords; readonly count: number }

/** A note that lets the one before it fade when it changes. */
export function TrialNoteSwap({
  note,
  onLink,
}: {
  readonly note: TrialNoteWords | undefined
  readonly onLink?: () => void
}) {
  const [{ shown, previous, count }, setTurn] = useState<Turn>({ shown: note, count: 0 })
  if (note?.tone !== shown?.tone || note?.text !== shown?.text)
    setTurn({ shown: note, previous: shown, count: count + 1 })
  const dropPrevious = () => setTurn(last => (last.count === count ? { ...last, previous: undefined } : last))

  if (!shown && !previous) return null
  return (
    <div className="trial-notes" data-turned={count > 0 ? '' : undefined}>
      {previous && <TrialNote key={count - 1} note={previous} onGone={dropPrevious} />}
      {shown && <TrialNote key={count} note={shown} onLink={onLink} />}
    </div>
  )
}

type TrialNoteProps = {
  readonly note: TrialNoteWords
  /** Given to the note that is leaving. */
  readonly onGone?: () => void
  readonly onLink?: () => void
}

export function TrialNote({ note: { tone, text }, onGone, onLink }: TrialNoteProps) {
  const isLeaving = onGone !== undefined
  const gone = useEffectEvent(() => onGone?.())
  useEffect(() => {
    if (!isLeaving) return
    const timer = setTimeout(() => gone(), GONE_AT_LATEST_MS)
    return () => clearTimeout(timer)
  }, [isLeaving])

  const common = { className: 'trial-note vl-small', 'data-note': tone }
  if (isLeaving) {
    return (
      <p {...common} aria-hidden="true" onAnimationEnd={onGone}>
        {text}
      </p>
    )
  }
  if (tone !== 'needs') return <p {...common}>{text}</p>
  return onLink ? (
    <button
      {...common}
      type="button"
      data-materials-needs=""
      title={t('Link them to this Pipeline on the Ideas and assets tab.')}
      onClick={onLink}
    >
      {text}
    </button>
  ) : (
    <p {...common} data-materials-needs="">
      {text}
    </p>
  )
}
