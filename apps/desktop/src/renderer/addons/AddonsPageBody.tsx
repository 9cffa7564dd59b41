import type { AddonEntry } from '@vellora/records/addons/addon-entry.ts'
import { alwaysOn } from '@vellora/records/addons/addons-page.ts'
import type { AddonInstalls } from '@vellora/records/addons/install-standings.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { t } from '@vellora/records/core/words.ts'
import { notNowOf } from '@vellora/records/people/not-now.ts'
import { type ReactNode, useState } from 'react'
import { Field } from '../kit/controls/Field.tsx'
import { Segmented } from '../kit/controls/Segmented.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { SectionHead, Toolbar } from '../kit/display/PageHeader.tsx'
import { EmptyBox } from '../kit/display/StateBoxes.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { addonSuggestion } from '../logic/addon-suggestions.ts'
import { type AddonFilter, type AddonsHere, addonsPageGroups, strongerCardNote } from '../logic/addons.ts'
import type { PipelineUsingAddons, useNotNow } from '../shared/tools/use-addons.ts'
import { AddonCard, type OnAddonAction, ReadyAddons } from './AddonCard.tsx'
import { AddonDetails } from './AddonDetails.tsx'
import { AddonNotices, SuggestionCard } from './AddonNotices.tsx'

type OpenedDetails = {
  readonly id: string
  /** About removing it: over the details that were open, or asked from elsewhere, so that they go with it. */
  readonly question?: 'over' | 'alone'
}

type AddonsPageBodyProps = {
  readonly statusBar: ReactNode
  readonly here: AddonsHere
  /** The entries that a Recipe's steps can be made with. */
  readonly suggestFrom: readonly AddonEntry[]
  readonly now: number
  readonly zone: string
  readonly page: { readonly id: string; readonly name: string } | undefined
  readonly pipelines: readonly PipelineUsingAddons[]
  readonly notNow: ReturnType<typeof useNotNow>
  readonly copyNote: ReactNode
  readonly failed: AddonInstalls['failed']
  readonly onAction: OnAddonAction
  readonly onDetailsOpen: () => void
}

export function AddonsPageBody(props: AddonsPageBodyProps) {
  const { statusBar, here, suggestFrom, now, zone, page, pipelines, notNow, copyNote, failed, onAction } =
    props
  const [filter, setFilter] = useState<AddonFilter>('all')
  const [search, setSearch] = useState('')
  const [opened, setOpened] = useState<OpenedDetails>()
  const groups = addonsPageGroups(here, { filter, search, now, zone })
  const yours = [...groups.ready, ...groups.pulledHere].filter(entry => !alwaysOn(entry))
  const cardNote = strongerCardNote(groups.needStrongerCard, here.computer.graphicsCard)
  const detailed = here.entries.find(({ id }) => id === opened?.id)
  const suggestion =
    page &&
    notNow.record &&
    addonSuggestion({ ...here, entries: suggestFrom }, pipelines, notNowOf(notNow.record, page.id))

  function open(id: string, question?: OpenedDetails['question']) {
    props.onDetailsOpen()
    setOpened({ id, question })
  }

  const act: OnAddonAction = (entry, action) => {
    if (action === 'remove') return open(entry.id, opened ? 'over' : 'alone')
    // An account has a sheet of its own.
    if (entry.account !== null) setOpened(undefined)
    onAction(entry, action)
  }

  const cardsOf = (entries: readonly AddonEntry[]) => (
    <ul className="addon-cards">
      {entries.map(entry => (
        <AddonCard
          key={entry.id}
          entry={entry}
          standings={here.standings}
          computer={here.computer}
          isNew={groups.newToday.includes(entry)}
          failure={ownValue(failed, entry.id)}
          onOpen={open}
          onAction={act}
        />
      ))}
    </ul>
  )

  return (
    <>
      <div className="addons-top">
        {copyNote}
        {statusBar}
        <AddonNotices groups={groups} here={here} pipelines={pipelines} onAction={act} />
        {suggestion && (
          <SuggestionCard
            suggestion={suggestion}
            here={here}
            onAction={act}
            onNotNow={() => notNow.say(page.id, suggestion.addonId)}
          />
        )}
        {groups.ready.length > 0 && <ReadyAddons ready={groups.ready} onOpen={open} />}
      </div>
      {yours.length > 0 && (
        <>
          <SectionHead title={t('Added by you')} />
          {cardsOf(yours)}
        </>
      )}
      <SectionHead title={t('More to add')} />
      <Toolbar
        className="addons-toolbar"
        end={
          <Field
            small
            type="search"
            icon="search"
            aria-label={t('Search Add-ons')}
            placeholder={t('Search Add-ons')}
            value={search}
            onChange={event => setSearch(event.target.value)}
          />
        }
      >
        <Segmented
          label={t('Which Add-ons to show')}
          value={filter}
          onChange={setFilter}
          options={[
            { id: 'all', label: t('All') },
            { id: 'here', label: t('Runs on this Computer') },
            { id: 'account', label: t('Uses an account') },
          ]}
        />
      </Toolbar>
      {groups.cards.length > 0 ? (
        cardsOf(groups.cards)
      ) : (
        <EmptyBox
          icon="addon"
          title={search.trim() ? t('No Add-on matches that') : t('Nothing more to add here')}
          text={
            filter === 'here' &&
            here.computer.limits?.otherSystem &&
            t('The Add-ons that run on a Computer only come for 64-bit Windows so far.')
          }
        />
      )}
      {cardNote && (
        <Notice className="addons-card-note" icon="monitor">
          {cardNote}
        </Notice>
      )}
      <Presence>
        {detailed && (
          <AddonDetails
            entry={detailed}
            here={here}
            pageName={page?.name}
            pipelines={pipelines}
            failure={ownValue(failed, detailed.id)}
            isAsking={opened?.question !== undefined}
            onAction={act}
            onRemove={() => {
              setOpened(undefined)
              onAction(detailed, 'remove')
            }}
            onKeep={() => setOpened(opened?.question === 'over' ? { id: detailed.id } : undefined)}
            onClose={() => setOpened(undefined)}
          />
        )}
      </Presence>
    </>
  )
}
