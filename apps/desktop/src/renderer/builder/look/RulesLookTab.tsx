import { t, tn } from '@vellora/records/core/words.ts'
import { checkRulesLook, type RulesLook } from '@vellora/records/pipelines/pipeline-rules-look.ts'
import { type ReactNode, useState } from 'react'
import { LoadingLine } from '../../kit/display/StateBoxes.tsx'
import { SummaryRow } from '../../kit/display/SummaryRow.tsx'
import { SideSheet } from '../../kit/layers/SideSheet.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { publishingLine, rulesLine, sameRulesLook } from '../../logic/pipelines/pipeline-settings.ts'
import { ReadFailed } from '../TabPieces.tsx'
import { LookFields, PlatformFields, RulesFields, type RulesFieldsProps } from './RulesFields.tsx'
import { UnsavedLookBar } from './UnsavedLookBar.tsx'
import { type LookProps, useLookEdit } from './use-look-edit.ts'

type RulesLookTabProps = LookProps & Pick<RulesFieldsProps, 'platforms' | 'format' | 'without'>

type Part = {
  readonly icon: 'list' | 'palette' | 'globe'
  readonly title: string
  readonly lead: string
  readonly summary: (settings: RulesLook, facts: RulesLookTabProps) => string
  readonly Fields: (props: RulesFieldsProps) => ReactNode
}

const PARTS: readonly Part[] = [
  {
    icon: 'list',
    title: 'Rules',
    lead: 'What every new Post keeps to. The Checks hold each Post to these rules.',
    summary: ({ rules }, { without }) => rulesLine(rules, without),
    Fields: RulesFields,
  },
  {
    icon: 'palette',
    title: 'Look',
    lead: 'How new Posts look and sound. What you leave empty is up to the Recipe.',
    summary: ({ look }, { without }) => lookLine(look, without),
    Fields: LookFields,
  },
  {
    icon: 'globe',
    title: 'On the platforms',
    lead: 'How Posts go out on each platform. Approved ones stay as they are.',
    summary: publishingLine,
    Fields: PlatformFields,
  },
]

/** The rows of the rules, the look and the platforms' switches, which are saved together. */
export function RulesLookTab(props: RulesLookTabProps) {
  const [open, setOpen] = useState<Part>()
  const edit = useLookEdit(props, {
    kind: 'rulesLook',
    family: window.vellora.rulesLook,
    editedOf: settings => settings,
    same: sameRulesLook,
    readEdited: readRulesLook,
    words: {
      name: t('the rules and look'),
      saved: t('Rules and look saved for {pipelineName}. New Posts use them.', {
        pipelineName: props.pipelineName,
      }),
      notSaved: t('The rules and look were not saved.'),
      threw: value => t('Vellora could not save the rules and look: {problem}', { problem: value }),
    },
  })
  const { read, stored, value, change } = edit
  return (
    <>
      {PARTS.map(part => (
        <SummaryRow
          key={part.title}
          icon={part.icon}
          title={t(part.title)}
          summary={value ? part.summary(value, props) : t('Looking…')}
          problem={read.phase === 'failed' ? t('The rules and look did not open') : null}
          onOpen={() => setOpen(part)}
        />
      ))}
      <Presence>
        {open && (
          <SideSheet title={t(open.title)} lead={t(open.lead)} onClose={() => setOpen(undefined)}>
            {read.phase === 'loading' && <LoadingLine>{t('Looking…')}</LoadingLine>}
            {read.phase === 'failed' && (
              <ReadFailed title={t('The rules and look did not open')} read={read} />
            )}
            {value && stored && (
              <open.Fields
                {...props}
                settings={value}
                marks={stored}
                onChange={next => change({ ...value, ...next })}
              />
            )}
          </SideSheet>
        )}
      </Presence>
      <UnsavedLookBar
        edit={edit}
        kind="rules"
        label={t('Unsaved rules and look')}
        text={t('You changed the rules and look. New Posts use them once you save.')}
      />
    </>
  )
}

function readRulesLook(kept: unknown): RulesLook | undefined {
  const checked = checkRulesLook(kept)
  return checked.ok ? checked.value : undefined
}

function lookLine(
  { captions, colours, voice }: RulesLook['look'],
  without: RulesLookTabProps['without'],
): string {
  const parts = [
    !without.captions && captions,
    !without.colours && colours.length > 0 && tn(colours.length, '{count} colour', '{count} colours'),
    voice,
  ]
  const chosen = parts.filter(Boolean).join(' · ')
  if (chosen !== '') return chosen
  return without.captions || without.colours
    ? t('Up to the Recipe')
    : t("The Recipe's own captions, colours and voice")
}
