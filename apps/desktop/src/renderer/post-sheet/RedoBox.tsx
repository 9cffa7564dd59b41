import { t } from '@vellora/records/core/words.ts'
import { priceInWords } from '@vellora/records/costs/price.ts'
import { REDO_NOTE_MAX_LENGTH } from '@vellora/records/making/redo/redo-note.ts'
import {
  overCapLines,
  type RemakeFacts,
  remakeLines,
  remakePlaceLine,
} from '@vellora/records/making/remake-place.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Field } from '../kit/controls/Field.tsx'
import { useEscape } from '../kit/focus/presses.ts'
import { useFocusBack } from '../kit/focus/use-focus-back.ts'
import { redoLossLines } from '../logic/posts/post-redo.ts'
import type { RedoActions } from './actions/redo-actions.ts'

type BoxProps = {
  readonly redo: RedoActions
  readonly remake: RemakeFacts
  readonly busy: boolean
}

export function RedoBox({
  redo,
  remake,
  busy,
  version,
}: BoxProps & { readonly version: PostVersion | undefined }) {
  const { note, sending } = redo
  // With a note in it, the sheet asks what becomes of that.
  useEscape(redo.cancel, !redo.canSend)
  useFocusBack()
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
        readOnly={sending}
        onChange={event => redo.setNote(event.target.value)}
      />
      <p className="vl-small vl-muted">
        {redo.blocked ?? [...remakeLines(remake), ...(version ? redoLossLines(version) : [])].join(' ')}
      </p>
      <div className="ps-box-row">
        {redo.atLimit && (
          <span className="vl-small vl-muted">
            {t('A note holds up to {most} characters.', {
              most: REDO_NOTE_MAX_LENGTH.toLocaleString('en'),
            })}
          </span>
        )}
        <Button variant="ghost" size="sm" disabled={sending} onClick={redo.cancel}>
          {t('Cancel')}
        </Button>
        <Button
          variant="primary"
          size="sm"
          disabled={busy || !redo.canSend || redo.blocked !== undefined}
          aria-busy={sending}
          onClick={redo.send}
        >
          {t('Redo')}
        </Button>
      </div>
    </section>
  )
}

export function StartFromScratchBox({
  redo,
  remake,
  price,
  busy,
}: BoxProps & { readonly price: PostSheet['priceAnew'] }) {
  useEscape(() => redo.sending || redo.cancel())
  useFocusBack()
  const isPlain = remake.maker === 'you' && remake.at === 'here'
  const { scratchBlocked } = redo
  const lead = t(
    'Vellora throws this version away and makes the whole Post again from its Idea and what it was given: a new script, new pictures or footage, a new voice. Nothing of this version is reused, and every version is kept.',
  )
  return (
    <section className="ps-box ps-stack" aria-label={t('Start from scratch')}>
      <b>{t('Start from scratch')}</b>
      <p className="vl-small vl-muted">
        {scratchBlocked ??
          [lead, price && priceLine(price, remake), ...overCapLines(remake.overCaps)]
            .filter(Boolean)
            .join(' ')}
      </p>
      {!isPlain && !scratchBlocked && (
        <p className="vl-small vl-muted">{remakePlaceLine(remake.at, remake.maker)}</p>
      )}
      <div className="ps-box-row">
        <Button variant="ghost" size="sm" disabled={redo.sending} onClick={redo.cancel}>
          {t('Cancel')}
        </Button>
        <Button
          variant="primary"
          size="sm"
          autoFocus
          // A second Enter on the button that opened the box would pay for all of it again.
          tookPlace
          disabled={busy || scratchBlocked !== undefined}
          aria-busy={redo.sending}
          onClick={redo.startFromScratch}
        >
          {t('Start from scratch')}
        </Button>
      </div>
    </section>
  )
}

function priceLine(price: NonNullable<PostSheet['priceAnew']>, { maker, at }: RemakeFacts): string {
  if (price.length === 0) return t('None of its steps costs anything.')
  const cost = { cost: priceInWords(price) }
  return maker === 'you' || at.startsWith('here')
    ? t('Every paid step is made again, and paid for again with your accounts: {cost}.', cost)
    : t("Every paid step is made again, and paid for again with its Maker's accounts: {cost}.", cost)
}
