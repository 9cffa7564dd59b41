import { t } from '@vellora/records/core/words.ts'
import { costAmountText } from '@vellora/records/costs/cost-words.ts'
import { clockLength } from '@vellora/records/footage/uploaded/uploaded-clip-info.ts'
import type { ManualSpend } from '@vellora/records/making/manual/manual-making.ts'
import type { ManualCard, ManualSession } from '@vellora/records/making/manual/manual-making-state.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { useState } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { Icon } from '../../kit/display/Icon.tsx'
import { ProgressBar } from '../../kit/display/Progress.tsx'
import { postSoFar } from '../../logic/posts/manual-making.ts'
import { perhapsCost } from '../../logic/posts/post-sheet.ts'
import { type LogoPage, PageLogo } from '../../shared/pictures/PageLogo.tsx'
import { checksFailed, finishStep } from './manual-words.ts'

type SideProps = { readonly session: ManualSession; readonly page: LogoPage | undefined }

export function PostSoFarSide({ session, page }: SideProps) {
  const { steps, frontier, spent, perhaps } = session.view
  const used = spent.filter(each => each.spent > 0)
  const more = perhapsCost(perhaps, { besides: used.length > 0 })
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, and holds nothing else that takes the focus
    <section className="mkb-side" aria-label={t('The Post so far')} tabIndex={0}>
      <h2 className="mk-label vl-label vl-muted">{t('The Post so far')}</h2>
      <Preview session={session} page={page} />
      <ol>
        {[...steps, finishStep].map((step, place) => {
          const isDone = place < frontier || session.finished !== null
          const hasFailed = isDone && checksFailed(session, step)
          return (
            <li key={step === finishStep ? '' : step.id} className="mk-row">
              <span className={classNames('mk-row-n', isDone && (hasFailed ? 'mk-failed' : 'mk-done'))}>
                {isDone ? (
                  <Icon
                    name={hasFailed ? 'alert' : 'check'}
                    size={14}
                    label={hasFailed ? t('Failed') : t('Done')}
                  />
                ) : (
                  `${place + 1}.`
                )}
              </span>
              <span className={classNames('mk-grow vl-truncate', place === frontier && 'mk-row-now')}>
                {stepName(step.name)}
              </span>
              <span className="mk-quiet">{step.tool}</span>
            </li>
          )
        })}
      </ol>
      <div className="mk-credits mk-quiet">
        {used.map(each => (
          <p key={each.tool} className="mk-credit-line">
            {creditLine(each)}
          </p>
        ))}
        {more && <p className="mk-credit-line">{more}</p>}
        {used.length === 0 &&
          !more &&
          t('Nothing spent yet. A step that spends credits shows its cost before it starts.')}
      </div>
    </section>
  )
}

function Preview({ session, page }: SideProps) {
  const { view, uploaded, pageId, pageName, pageColour } = session
  const [isWide, setWide] = useState(false)
  const video = uploaded?.video
  const made = Object.values(session.cards).findLast(
    ({ pictures, played }) => pictures || played?.kind === 'video',
  )
  const note = postSoFar(view, uploaded !== null)
  const ratio = made?.played && isWide ? '16:9' : made?.pictures?.[0]?.ratio
  return (
    <div
      className={classNames('mk-pv', Boolean(video?.poster) && 'mk-pv-video')}
      data-ratio={note ? undefined : ratio}
      style={{ '--pc': pageColour }}
    >
      {video?.poster ? (
        <>
          <img className="mk-pv-picture" src={video.poster} alt="" draggable={false} />
          <span className="mk-pv-dur">{clockLength(video.seconds)}</span>
        </>
      ) : (
        <>
          {made && !note ? (
            <MadeSoFar card={made} onWide={setWide} />
          ) : (
            <span className="mk-pv-mark" aria-hidden="true">
              <PageLogo page={page ?? { id: pageId, name: pageName, logo: null }} />
            </span>
          )}
          {note && (
            <div className="mk-pv-note">
              <b>{note.title}</b>
              <p>{note.line}</p>
              <ProgressBar className="mk-prog" percent={note.percent} />
            </div>
          )}
        </>
      )}
      <span className="mk-pv-vignette" aria-hidden="true" />
    </div>
  )
}

type MadeProps = { readonly card: ManualCard; readonly onWide: (isWide: boolean) => void }

function MadeSoFar({ card: { pictures, played }, onWide }: MadeProps) {
  const [first] = pictures ?? []
  return first ? (
    <img className="mk-pv-picture mk-pv-made" src={first.src} alt="" draggable={false} />
  ) : (
    // Drawn videos often begin on an empty frame.
    <video
      className="mk-pv-picture mk-pv-made"
      src={`${played?.src}#t=1`}
      preload="metadata"
      muted
      onLoadedMetadata={({ currentTarget }) => onWide(currentTarget.videoWidth > currentTarget.videoHeight)}
    />
  )
}

function creditLine({ tool, name, spent, cap }: ManualSpend): string {
  const amount = costAmountText(tool, spent, 'exact')
  return cap === undefined
    ? t('{name}: {amount} spent', { name, amount })
    : t('{name}: {amount} spent, of at most {cap}', { name, amount, cap: costAmountText(tool, cap, 'exact') })
}
