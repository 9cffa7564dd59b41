import { t } from '@vellora/records/core/words.ts'
import type { ReactNode } from 'react'
import { Notice } from '../../kit/display/Notice.tsx'
import { LoadingLine } from '../../kit/display/StateBoxes.tsx'
import type { Builder } from '../builder.ts'
import { ReadFailed, TabStack } from '../TabPieces.tsx'
import { AutonomyBlock, type AutonomyFacts } from './AutonomyBlock.tsx'
import { AutopilotStopStrip } from './AutopilotStopStrip.tsx'
import { SpendingAndAiRows, type SpendingFacts } from './SpendingAndAiRows.tsx'

type SettingsTabProps = AutonomyFacts &
  SpendingFacts & {
    readonly settings: Builder['settings']
    readonly evening?: ReactNode
    readonly grokPlates: boolean
  }

/** The Autonomy and credits tab. It holds no edits: every pick is sent at once. */
export function SettingsTab({ settings: reader, evening, ...facts }: SettingsTabProps) {
  if (reader.phase !== 'ready') {
    return (
      <TabStack>
        {reader.phase === 'loading' ? (
          <LoadingLine>{t('Opening the settings…')}</LoadingLine>
        ) : (
          <ReadFailed title={t('The Autonomy and credits did not open')} read={reader} />
        )}
        {facts.forecast}
      </TabStack>
    )
  }
  const { settings, problem } = reader
  return (
    <TabStack>
      {settings.autopilotStop && (
        <AutopilotStopStrip {...facts} stop={settings.autopilotStop} lock={settings.autopilot} />
      )}
      {problem && (
        <Notice tone="failed" lead={t('That change was not kept')}>
          <p>{problem}</p>
        </Notice>
      )}
      <AutonomyBlock {...facts} reader={reader} />
      {(facts.grokPlates || settings.eveningPickUp) && settings.autonomy === 'approve_first' && evening}
      <SpendingAndAiRows {...facts} reader={reader} />
    </TabStack>
  )
}
