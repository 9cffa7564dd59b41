import { ADDON_STEP_NAMES, type AddonEntry, addonSizeText } from '@vellora/records/addons/addon-entry.ts'
import { alwaysOn, comesOnce, priceWord, standingOf } from '@vellora/records/addons/addons-page.ts'
import { installBlockHere } from '@vellora/records/addons/routing/router-candidates.ts'
import { isText } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import { pipelinesUsing } from '@vellora/records/pipelines/pipeline-addons.ts'
import { type Ref, useEffect, useRef } from 'react'
import { Badge, Chip } from '../kit/controls/Chip.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { takeLostFocus } from '../kit/focus/take-lost-focus.ts'
import { Sheet } from '../kit/layers/Sheet.tsx'
import { type AddonHelps, addonHelpsPipelines } from '../logic/addon-suggestions.ts'
import {
  type AddonsHere,
  addonCardButton,
  graphicsCardNeedWords,
  installBlockWords,
  removeAddonAsk,
} from '../logic/addons.ts'
import { OutsideLink } from '../shared/OutsideLink.tsx'
import { AddonLogo } from '../shared/tools/AddonLogo.tsx'
import type { PipelineUsingAddons } from '../shared/tools/use-addons.ts'
import { AddonButton, AddonWorking, type OnAddonAction, progressOf } from './AddonCard.tsx'
import { RemoveConfirm } from './RemoveConfirm.tsx'
import { VoiceSample, voiceSampleOf } from './VoiceSample.tsx'

type AddonDetailsProps = {
  readonly entry: AddonEntry
  readonly here: AddonsHere
  readonly pageName: string | undefined
  readonly pipelines: readonly PipelineUsingAddons[]
  readonly failure: string | undefined
  /** Whether it asks about removing the Add-on, in place of its button. */
  readonly isAsking: boolean
  readonly onAction: OnAddonAction
  readonly onRemove: () => void
  readonly onKeep: () => void
  readonly onClose: () => void
}

export function AddonDetails(props: AddonDetailsProps) {
  const { entry, here, pageName, pipelines, failure, isAsking, onClose } = props
  const { id, name, makes, status } = entry
  const block = installBlockHere(entry, here)
  const standing = standingOf(entry, here.standings)
  const isReady = standing.state === 'ready' && !standing.cannotStart && status.state === 'listed' && !block
  const helps =
    pageName === undefined ? undefined : addonHelpsPipelines(entry, here.entries, pageName, pipelines)
  const sample = voiceSampleOf(id)
  const button = useRef<HTMLButtonElement>(null)
  // The question stood in its place, and had the focus.
  useEffect(() => {
    if (!isAsking) takeLostFocus(button.current)
  }, [isAsking])
  return (
    <Sheet
      title={<bdi>{name}</bdi>}
      subtitle={t(entry.oneLine)}
      mark={<AddonLogo id={entry.id} logo={entry.logo} name={name} />}
      badge={
        isReady && <Badge tone="published">{alwaysOn(entry) ? t('Comes with Vellora') : t('Ready')}</Badge>
      }
      bodyClassName="addon-details"
      foot={footOf(props, button)}
      onClose={onClose}
    >
      {failure && <Notice tone="failed">{failure}</Notice>}
      {block && <Notice>{installBlockWords(block)}</Notice>}
      {status.state === 'pulled' && (
        <Notice tone="waiting" icon="alert">
          {status.reason}
        </Notice>
      )}
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: lets the keyboard scroll a body that has no link */}
      <p dir="auto" tabIndex={0}>
        {t(entry.about)}
      </p>
      {sample && <VoiceSample src={sample} name={name} />}
      {makes.length > 0 && (
        <section>
          <h3 className="vl-label">{t('What it makes')}</h3>
          <ul className="addon-list">
            {makes.map(example => (
              <li key={example}>{t(example)}</li>
            ))}
          </ul>
        </section>
      )}
      <AddonFacts entry={entry} here={here} />
      {helps && <HelpedPipelines helps={helps} />}
      <AddonSources entry={entry} />
    </Sheet>
  )
}

function footOf(
  { entry, here, pipelines, isAsking, onAction, onRemove, onKeep }: AddonDetailsProps,
  button: Ref<HTMLButtonElement>,
) {
  const standing = standingOf(entry, here.standings)
  const progress = progressOf(standing)
  const offered = addonCardButton(entry, standing)
  if (progress) return <AddonWorking entry={entry} progress={progress} />
  if (!offered || installBlockHere(entry, here)) return undefined
  if (!isAsking || offered.action !== 'remove')
    return <AddonButton {...here} ref={button} entry={entry} onAction={onAction} />
  const ask = removeAddonAsk(entry, pipelinesUsing(entry.id, pipelines), here.entries)
  return <RemoveConfirm ask={ask} onRemove={onRemove} onKeep={onKeep} />
}

function AddonFacts({ entry, here: { computer, standings } }: Pick<AddonDetailsProps, 'entry' | 'here'>) {
  const { cost, download } = entry
  const standing = standingOf(entry, standings)
  const card = graphicsCardNeedWords(entry, computer)
  const hasCard = card.has ? t('This Computer has it.') : t('This Computer does not have it.')
  const size = download && [
    addonSizeText(download.mb),
    download.when === 'first_use' && t('Fetched when a step first needs it.'),
    ...comesOnce(download, computer).map(({ words }) => words),
  ]
  const facts = [
    {
      label: t('Price'),
      lines: [priceWord(entry), cost.price && t(cost.price), cost.planNote && t(cost.planNote)],
    },
    { label: t('Download size'), lines: size ?? [] },
    { label: t('Graphics card'), lines: [card.headline, card.note ?? (card.has !== undefined && hasCard)] },
    { label: t('Hebrew'), lines: [entry.hebrew ? t('Works in Hebrew') : t('Does not work in Hebrew')] },
    { label: t('Version'), lines: [t((standing.state === 'ready' && standing.version) || entry.version)] },
  ].filter(({ lines }) => lines.length > 0)
  return (
    <dl className="addon-facts vl-well">
      <dt>{t('Steps')}</dt>
      <dd className="vl-chips">
        {entry.steps.map(({ step }) => (
          <Chip key={step}>{t(ADDON_STEP_NAMES[step])}</Chip>
        ))}
      </dd>
      {facts.map(({ label, lines }) => [
        <dt key={label}>{label}</dt>,
        <dd key={`${label}:`}>
          {lines.filter(isText).map((line, index) => (
            <p key={line} className={index > 0 ? 'vl-small vl-muted' : undefined}>
              <bdi>{line}</bdi>
            </p>
          ))}
        </dd>,
      ])}
    </dl>
  )
}

function HelpedPipelines({ helps: { heading, pipelines, none } }: { readonly helps: AddonHelps }) {
  return (
    <section>
      <h3 className="vl-label">{heading}</h3>
      {none && <p className="vl-muted">{none}</p>}
      {pipelines.map(({ pipelineId, pipelineName, changes }) => (
        <p key={pipelineId}>
          <b>
            <bdi>{pipelineName}</bdi>
          </b>{' '}
          · <span className="vl-muted">{changes.join(' ')}</span>
        </p>
      ))}
    </section>
  )
}

function AddonSources({ entry: { links, parts, credit } }: { readonly entry: AddonEntry }) {
  if (links.length === 0 && parts.length === 0 && !credit) return null
  return (
    <section>
      <h3 className="vl-label">{t('Where it comes from')}</h3>
      <div className="addon-links">
        {parts.map(({ name, logo, url }) => (
          <span key={url}>
            <AddonLogo logo={logo} name={name} size="sm" linked={false} />
            <OutsideLink href={url}>{name}</OutsideLink>
          </span>
        ))}
        {links
          .filter(link => !parts.some(({ url }) => url === link.url))
          .map(({ label, url }) => (
            <OutsideLink key={url} href={url}>
              {label}
            </OutsideLink>
          ))}
      </div>
      {credit && (
        <p className="vl-small vl-muted" dir="auto">
          {t(credit)}
        </p>
      )}
    </section>
  )
}
