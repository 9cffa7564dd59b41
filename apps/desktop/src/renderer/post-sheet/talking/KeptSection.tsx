import { t } from '@vellora/records/core/words.ts'
import {
  type KeptLine,
  type KeptRecord,
  TALKING_CUT_NAMES,
} from '@vellora/records/footage/talking/talking-kept.ts'
import type { SnappedPost } from '@vellora/records/footage/talking/talking-snap.ts'
import { translated } from '@vellora/records/making/failure-words.ts'
import { cleanRedoNote } from '@vellora/records/making/redo/redo-note.ts'
import { useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Chip } from '../../kit/controls/Chip.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { lengthLabel } from '../../logic/posts/post-sheet.ts'
import { cutRefusal, keptAfter, keptEditNote, partsToSnap } from './kept-edits.ts'

type KeptProps = {
  readonly kept: KeptRecord
  /** The lines that are cut out or put back, and not sent yet. */
  readonly turned: readonly KeptLine[]
  readonly busy: boolean
  /** What is told before it is made again. */
  readonly remake: readonly string[]
  readonly onTurn: (turned: readonly KeptLine[]) => void
  /** Left out where the lines can only be read. */
  readonly onSend: (() => void) | undefined
}

/** A Talking Post's lines. Cutting one out or putting one back has the Post made again. */
export function KeptSection({ kept, turned, busy, remake, onTurn, onSend }: KeptProps) {
  const [refused, setRefused] = useState<{ readonly from: number; readonly text: string }>()
  const after = keptAfter(kept, turned)

  function turn(line: KeptLine): void {
    const { from } = line
    const others = turned.filter(one => one.from !== from)
    const next = others.length < turned.length ? others : [...turned, line]
    const fits = next.length === 0 || cleanRedoNote(keptEditNote(next)).ok
    const text = fits ? cutRefusal(after, line) : t('That is the most that can be changed at once.')
    setRefused(text ? { from, text } : undefined)
    if (!text) onTurn(next)
  }

  return (
    <section className="ps-section" aria-label={t('What Vellora kept')}>
      <div className="ps-line">
        <h3 className="vl-title-3">{t('What Vellora kept')}</h3>
        <Chip>{lengthLabel(after.seconds)}</Chip>
      </div>
      {kept.passedOver && <Notice>{translated(kept.passedOver)}</Notice>}
      <ol className="ps-list vl-rows">
        {after.lines.map(line => (
          <li key={line.from} className="ps-kept-line">
            <span dir="auto" className="ps-grows">
              {line.cut ? <s className="vl-muted">{line.text}</s> : line.text}
            </span>
            {line.cut && <Chip>{t(TALKING_CUT_NAMES[line.cut])}</Chip>}
            {onSend && (
              <Button
                variant="ghost"
                size="sm"
                icon={line.cut ? 'undo' : 'cut'}
                disabled={busy}
                onClick={() => turn(line)}
              >
                {line.cut ? t('Put back') : t('Cut out')}
              </Button>
            )}
            {refused?.from === line.from && (
              <Notice className="ps-under" tone="failed">
                {refused.text}
              </Notice>
            )}
          </li>
        ))}
      </ol>
      {onSend && turned.length > 0 && (
        <>
          <p className="vl-small vl-muted">{remake.join(' ')}</p>
          <div className="ps-box-row">
            <Button variant="ghost" size="sm" disabled={busy} onClick={() => onTurn([])}>
              {t('Cancel')}
            </Button>
            <Button variant="primary" size="sm" icon="redo" disabled={busy} onClick={onSend}>
              {t('Make it again this way')}
            </Button>
          </div>
        </>
      )}
    </section>
  )
}

type OtherPartsProps = {
  readonly kept: KeptRecord
  readonly snapped: readonly SnappedPost[] | undefined
  readonly busy: boolean
  readonly onSnap: (() => void) | undefined
}

export function OtherParts({ kept, snapped, busy, onSnap }: OtherPartsProps) {
  if (kept.more.length === 0) return null
  const left = partsToSnap(kept, snapped)
  return (
    <section className="ps-section" aria-label={t('More in this clip')}>
      <div className="ps-line">
        <h3 className="vl-title-3">{t('More in this clip')}</h3>
        {onSnap && left.length > 0 && (
          <Button className="ps-end" size="sm" icon="sparkles" disabled={busy} onClick={onSnap}>
            {t('Snap into reels')}
          </Button>
        )}
      </div>
      <ul className="ps-list vl-rows">
        {kept.more.map(part => (
          <li key={part.from} className="ps-kept-line">
            <span dir="auto" className="ps-grows">
              {part.text}
            </span>
            {!left.includes(part) && <Chip icon="check">{t('Has its own Post')}</Chip>}
            <span className="vl-small vl-muted vl-tabular">{lengthLabel(part.seconds)}</span>
          </li>
        ))}
      </ul>
    </section>
  )
}
