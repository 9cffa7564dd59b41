import { t } from '@vellora/records/core/words.ts'
import { cleanRedoNote, REDO_NOTE_MAX_LENGTH } from '@vellora/records/making/redo/redo-note.ts'
import { useState } from 'react'
import { Button } from '../kit/Button.tsx'
import { Field } from '../kit/Field.tsx'

type BoxProps = {
  /** This Computer makes the new Version. */
  readonly asMaker: boolean
  readonly busy: boolean
  readonly onCancel: () => void
}

export function RedoBox({
  asMaker,
  busy,
  onSend,
  onCancel,
}: BoxProps & { readonly onSend: (note: string) => void }) {
  const [note, setNote] = useState('')
  return (
    <section className="ps-box ps-stack" aria-label={t('Redo with notes')}>
      <b>{t('Redo with notes')}</b>
      <Field
        multiline
        autoFocus
        rows={3}
        dir="auto"
        aria-label={t('What should change?')}
        placeholder={t('What should change? e.g. the narration is too fast on the last line, keep the rest')}
        value={note}
        disabled={busy}
        onChange={event => setNote([...event.target.value].slice(0, REDO_NOTE_MAX_LENGTH).join(''))}
      />
      <p className="vl-small vl-muted">
        {asMaker
          ? t('The new version is made on this computer.')
          : t("The new version is made on its Maker's computer.")}
      </p>
      <div className="ps-box-row">
        {[...note].length >= REDO_NOTE_MAX_LENGTH && (
          <span className="vl-small vl-muted">
            {t('A note holds up to {value} characters.', {
              value: REDO_NOTE_MAX_LENGTH.toLocaleString('en'),
            })}
          </span>
        )}
        <Button variant="ghost" size="sm" disabled={busy} onClick={onCancel}>
          {t('Cancel')}
        </Button>
        <Button
          variant="primary"
          size="sm"
          disabled={busy || !cleanRedoNote(note).ok}
          onClick={() => onSend(note)}
        >
          {t('Redo')}
        </Button>
      </div>
    </section>
  )
}

export function StartFromScratchBox({
  asMaker,
  busy,
  onSend,
  onCancel,
}: BoxProps & { readonly onSend: () => void }) {
  const lead = t(
    'Vellora throws this version away and makes the whole Post again from its Idea and what it was given: a new script, new pictures or footage, a new voice. Nothing of this version is reused, and every version is kept.',
  )
  return (
    <section className="ps-box ps-stack" aria-label={t('Start from scratch')}>
      <b>{t('Start from scratch')}</b>
      <p className="vl-small vl-muted">
        {asMaker
          ? t(
              '{lead} Every paid step is made again, so its tools are paid for again with your accounts (ElevenLabs for the Voice and the Music).',
              { lead },
            )
          : t(
              '{lead} Every paid step is made again, and the Maker may be asked to OK what ElevenLabs costs first.',
              { lead },
            )}
      </p>
      <div className="ps-box-row">
        <Button variant="ghost" size="sm" disabled={busy} onClick={onCancel}>
          {t('Cancel')}
        </Button>
        <Button variant="primary" size="sm" autoFocus disabled={busy} onClick={onSend}>
          {t('Start from scratch')}
        </Button>
      </div>
    </section>
  )
}
