import { t } from '@vellora/records/core/words.ts'
import type { PageSettings } from '@vellora/records/people/page-settings.ts'
import { useState } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Card } from '../kit/display/Card.tsx'
import { PageHeader, SectionHead } from '../kit/display/PageHeader.tsx'
import { Row } from '../kit/display/Row.tsx'
import { EmptyBox, FailedBox, LoadingLine } from '../kit/display/StateBoxes.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { useLocalCopy } from '../kit/state/use-local-copy.ts'
import { useRead } from '../kit/state/use-read.ts'
import { datePartsInZone } from '../logic/dates.ts'
import { pageHoldsLines } from '../logic/page-settings.ts'
import { PAGE_CHANGED, pageChangedNotice } from '../shared/change-notices.ts'
import { useChosenPage, useFrame } from '../shared/frame/frame-context.ts'
import { Avatar } from '../shared/pictures/Avatar.tsx'
import { DeletePageDialog } from './DeletePageDialog.tsx'
import { PageLogoCard } from './PageLogoCard.tsx'
import { PageLookCard } from './PageLookCard.tsx'
import './PageSettings.css'

export function PageSettingsScreen() {
  const page = useChosenPage()
  if (page.access === 'manager') return <PageSettingsLoader pageId={page.id} />
  // Reached from the Page picker, or by losing the access while the screen is open.
  return (
    <>
      <PageHeader title={t('Page settings')} />
      <EmptyBox
        icon="lock"
        title={t('Only a Manager can open Page settings')}
        text={t('Members shows who manages {pageName}.', { pageName: page.name })}
      />
    </>
  )
}

export function PageSettingsLoader({ pageId }: { readonly pageId: string }) {
  const read = useRead(() => window.vellora.pageSettings.read(pageId), pageId, {
    refreshOnFocus: true,
    refreshOn: PAGE_CHANGED,
  })
  if (read.phase === 'ready') return <PageSettingsBody read={read.value} reload={read.reload} />
  return (
    <>
      <PageHeader title={t('Page settings')} />
      {read.phase === 'loading' ? (
        <LoadingLine>{t('Opening Page settings…')}</LoadingLine>
      ) : (
        <FailedBox
          title={t('Page settings did not open')}
          message={read.message}
          onRetry={read.retryable ? read.reload : undefined}
        />
      )}
    </>
  )
}

function PageSettingsBody({ read, reload }: { readonly read: PageSettings; readonly reload: () => void }) {
  const [settings, setSettings] = useLocalCopy(read)
  const { day, month, year } = datePartsInZone(settings.createdAt, settings.timeZone)

  function noteSaved(saved: Partial<PageSettings>) {
    setSettings(shown => ({ ...shown, ...saved }))
    // The frame and this screen both read again on it.
    pageChangedNotice()
  }

  return (
    <>
      <PageHeader
        title={t('Page settings')}
        lead={t('Created by @{username} on {date}', {
          username: settings.createdBy.username,
          date: `${day} ${month} ${year}`,
        })}
      />
      <div className="page-settings vl-measure">
        <PageLookCard page={settings} onSaved={noteSaved} />
        <PageLogoCard page={settings} onChanged={logo => noteSaved({ logo })} />
        <ManagersCard managers={settings.managers} />
        <DeleteCard settings={settings} onRefused={reload} />
      </div>
    </>
  )
}

function ManagersCard({ managers }: Pick<PageSettings, 'managers'>) {
  const { openScreen } = useFrame()
  return (
    <Card as="section">
      <SectionHead title={t('Managers')} lead={t('Can change this screen')} size="card">
        <Button size="sm" onClick={() => openScreen('members')}>
          {t('Change in Members')}
        </Button>
      </SectionHead>
      <ul className="page-managers">
        {managers.map(manager => (
          <Row
            key={manager.id}
            as="li"
            mark={<Avatar user={manager} />}
            title={<bdi>{manager.displayName}</bdi>}
            note={<bdi>@{manager.username}</bdi>}
          />
        ))}
      </ul>
    </Card>
  )
}

function DeleteCard({
  settings,
  onRefused,
}: {
  readonly settings: PageSettings
  readonly onRefused: () => void
}) {
  const { notePageGone } = useFrame()
  const [isAsking, setAsking] = useState(false)
  const { id, name, counts } = settings
  return (
    <Card as="section">
      <SectionHead title={t('Delete Page')} lead={t('Removes everything below for good:')} size="card">
        <Button
          size="sm"
          icon="trash"
          destructive
          {...guideTarget('page-settings.delete')}
          onClick={() => setAsking(true)}
        >
          {t('Delete Page')}
        </Button>
      </SectionHead>
      <ul className="page-facts">
        {pageHoldsLines(counts).map(line => (
          <li key={line}>{line}</li>
        ))}
      </ul>
      <Presence>
        {isAsking && (
          <DeletePageDialog
            pageId={id}
            pageName={name}
            counts={counts}
            onClose={() => setAsking(false)}
            onDeleted={() => notePageGone({ how: 'deleted', name })}
            onRefused={onRefused}
          />
        )}
      </Presence>
    </Card>
  )
}
