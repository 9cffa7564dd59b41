import { t } from '@vellora/records/core/words.ts'
import { useRef } from 'react'
import { guideTarget } from '../../guides/guide-targets.ts'
import { classNames } from '../../kit/class-names.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { useHeightAnimation } from '../../kit/motion/use-height-animation.ts'
import { useReplaced } from './use-replaced.ts'
import './NeedsBox.css'

type Needs = {
  readonly rows: readonly { readonly id: string; readonly text: string; readonly tone: string }[]
  readonly nothing: string
  readonly because: string
}

type NeedsProps = {
  readonly needs: Needs
  /** Goes to where the missing materials are linked. */
  readonly onLink?: () => void
}

/** What a Pipeline lacks before it can make and publish Posts. */
export function NeedsBox({
  needs,
  emptyHidden = false,
  onLink,
}: NeedsProps & { readonly emptyHidden?: boolean }) {
  const box = useRef<HTMLFieldSetElement>(null)
  const key = JSON.stringify(needs)
  const { leaving, changes, drop } = useReplaced(needs, key)
  useHeightAnimation(box, key)
  if (emptyHidden && needs.rows.length === 0) return null

  return (
    <fieldset
      ref={box}
      className={classNames('needs-box vl-card vl-card-padded', changes > 0 && 'is-changed')}
      aria-label={t('Needs')}
      {...guideTarget('builder.needs')}
    >
      <b className="vl-title-3">{t('Needs')}</b>
      <div className="needs-body">
        {leaving && <NeedsLines key={`leaving ${changes}`} needs={leaving} onGone={drop} />}
        <NeedsLines key={changes} needs={needs} onLink={onLink} />
      </div>
    </fieldset>
  )
}

/** With `onGone` it is the copy that is leaving. */
export function NeedsLines({ needs, onGone, onLink }: NeedsProps & { readonly onGone?: () => void }) {
  return (
    <div
      className={classNames('needs-lines', onGone && 'is-leaving')}
      aria-hidden={onGone && true}
      onAnimationEnd={event => event.target === event.currentTarget && onGone?.()}
    >
      {needs.rows.length === 0 && (
        <p className="needs-line" data-tone="published">
          <Icon name="check" />
          <b>{needs.nothing}</b>
        </p>
      )}
      {needs.rows.map(({ id, text, tone }) => (
        <p key={id} className="needs-line" data-tone={tone === 'needs' ? 'approval' : 'failed'}>
          <Icon name={tone === 'needs' ? 'link' : 'alert'} />
          {tone === 'needs' && onLink ? (
            <button
              type="button"
              title={t('Link them to this Pipeline on the Ideas and assets tab.')}
              onClick={onLink}
            >
              {text}
            </button>
          ) : (
            <span>{text}</span>
          )}
        </p>
      ))}
      {needs.because && <p className="vl-small vl-muted">{needs.because}</p>}
    </div>
  )
}
