import { checkReasonLine } from '@vellora/records/checks/words/check-reason-words.ts'
import { servedAddress } from '@vellora/records/core/served-address.ts'
import { t } from '@vellora/records/core/words.ts'
import type { TrialPost } from '@vellora/records/pipelines/trial-post.ts'
import type { TrialMadeFile } from '@vellora/records/post-sheet/trial-made-files.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import type { GoLiveView, MadeTrial } from '../../logic/pipelines/go-live.ts'
import { trialMadeAddress } from '../../shared/posts/media-addresses.ts'
import { usePostSheetOpener } from '../../shared/posts/post-sheet-opener.ts'
import type { PanelProps } from '../builder.ts'
import { GoLiveRow } from './GoLiveRow.tsx'
import { TrialTile } from './TrialTile.tsx'

/** A test Post that is made. */
export function TrialResult({
  builder: { page, head, editable, actions },
  view,
  post,
  made,
}: PanelProps & { readonly view: GoLiveView; readonly post: TrialPost; readonly made: MadeTrial }) {
  const { open } = usePostSheetOpener()
  const onOpen = editable && !made.files ? () => open(page.id, post.id) : undefined
  return (
    <div className="trial-made">
      <TrialTile
        post={post}
        page={page}
        format={head.format}
        badge={t('Test')}
        title={head.name}
        detail={made.detail}
        onOpen={onOpen}
      />
      <div className="overview-card">
        <dl className="trial-figures">
          {made.cost.length > 0 && <Figure name={t('Cost')} lines={made.cost} />}
          <Figure name={t('Checks passed')} lines={[made.checksPassed]} />
        </dl>
        <GoLiveRow view={view} head={head} actions={actions} />
        {made.checks.length > 0 && <TrialChecks checks={made.checks} />}
        {made.files && <TrialFiles postId={post.id} files={made.files} />}
        {onOpen && (
          <Button size="sm" onClick={onOpen}>
            {t('Open the {test}', { test: view.test })}
          </Button>
        )}
      </div>
    </div>
  )
}

function TrialChecks({ checks }: Pick<MadeTrial, 'checks'>) {
  return (
    <ul className="trial-checks">
      {checks.map(({ title, passed, reason, he, place }) => (
        <li key={place} data-tone={passed ? 'published' : 'failed'}>
          <span role="img" aria-label={passed ? t('Passed') : t('Did not pass')}>
            <Icon name={passed ? 'check' : 'alert'} />
          </span>
          <div>
            {title}
            {reason && <p className="vl-small vl-muted">{checkReasonLine(reason, place, he)}</p>}
          </div>
        </li>
      ))}
    </ul>
  )
}

/** The files of a test Post without a video. They lie on the Computer that made it. */
function TrialFiles({
  postId,
  files,
}: {
  readonly postId: string
  readonly files: readonly TrialMadeFile[]
}) {
  return (
    <ul className="trial-files vl-rows">
      {files.map(file => (
        <li key={file.path}>
          <b className="vl-strong">{stepName(file.step.name)}</b>{' '}
          <bdi className="vl-small vl-muted">{file.path}</bdi>
          <FilePreview file={file} address={trialMadeAddress(postId, file.path)} />
        </li>
      ))}
    </ul>
  )
}

function FilePreview({
  file: { kind, path },
  address,
}: {
  readonly file: TrialMadeFile
  readonly address: string
}) {
  const [isOpen, setOpen] = useState(false)
  // biome-ignore lint/a11y/useMediaCaption: a voice that was just made has no captions
  if (kind === 'voice') return <audio controls preload="none" src={address} aria-label={path} />
  if (kind !== 'page') return null
  return (
    <details onToggle={event => setOpen(event.currentTarget.open)}>
      <summary>{t('Show the page')}</summary>
      {isOpen && <iframe title={path} sandbox="allow-scripts" src={servedAddress(address)} />}
    </details>
  )
}

function Figure({ name, lines }: { readonly name: string; readonly lines: readonly string[] }) {
  return (
    <div>
      <dt className="vl-label">{name}</dt>
      {lines.map(line => (
        <dd key={line} className="vl-title-3 vl-tabular">
          {line}
        </dd>
      ))}
    </div>
  )
}
