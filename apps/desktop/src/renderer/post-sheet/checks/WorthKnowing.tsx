import { checkReasonLine } from '@vellora/records/checks/words/check-reason-words.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import type { WorthKnowing as Note } from '@vellora/records/post-sheet/version-checks.ts'
import { useEffect, useEffectEvent, useRef } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { takeLostFocus } from '../../kit/focus/take-lost-focus.ts'
import type { KeptNotes } from '../actions/redo-actions.ts'
import { Fold } from './Fold.tsx'

type WorthKnowingProps = {
  readonly notes: readonly Note[]
  readonly allPassed: boolean
  readonly version: number
  readonly keeping: KeptNotes | undefined
}

export function WorthKnowing({ notes, allPassed, version, keeping }: WorthKnowingProps) {
  const load = useEffectEvent(() => void keeping?.load(version))
  useEffect(() => {
    if (notes.length > 0) load()
  }, [version, notes.length])

  if (notes.length === 0) return null
  return (
    <Fold icon="info" title={tn(notes.length, 'One thing worth knowing', '{count} things worth knowing')}>
      {notes.map(({ check, sentence, said }, note) => (
        <div key={`${check} ${sentence}`} className="ps-line">
          <b className="ps-grows">{checkReasonLine(sentence, check, said)}</b>
          {keeping && <KeepNoteButton version={version} note={note} keeping={keeping} />}
        </div>
      ))}
      <p className="vl-small vl-muted">
        {allPassed
          ? t('Every Check passed, so none of this holds the Post back.')
          : t('None of this is why a Check did not pass.')}
      </p>
    </Fold>
  )
}

function KeepNoteButton({
  version,
  note,
  keeping,
}: {
  readonly version: number
  readonly note: number
  readonly keeping: KeptNotes
}) {
  const mark = useRef<HTMLSpanElement>(null)
  const hadFocus = useRef(false)
  const isKept = keeping.isKept(version, note)
  useEffect(() => {
    if (isKept && hadFocus.current) takeLostFocus(mark.current)
  }, [isKept])
  return (
    <span aria-live="polite">
      {isKept ? (
        <span ref={mark} tabIndex={-1} className="ps-line ps-channel-state vl-small" data-tone="published">
          <Icon name="check" size={14} />
          {t('Kept for next time')}
        </span>
      ) : (
        <Button
          size="sm"
          icon="plus"
          disabled={keeping.busy}
          aria-busy={keeping.isKeeping(version, note)}
          onClick={({ currentTarget }) => {
            hadFocus.current = document.activeElement === currentTarget
            void keeping.press(version, note)
          }}
        >
          {t('Do this from now on')}
        </Button>
      )}
    </span>
  )
}
