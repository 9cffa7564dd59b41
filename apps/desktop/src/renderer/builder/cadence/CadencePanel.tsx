import { t } from '@vellora/records/core/words.ts'
import { accessAtLeast, CONNECT_CHANNELS_ACCESS } from '@vellora/records/people/page.ts'
import { SaveBar, type SaveBarProps } from '../../kit/controls/SaveBar.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { useFrame } from '../../shared/frame/frame-context.ts'
import type { Builder, PanelProps } from '../builder.ts'
import { ChannelsRow } from '../settings/ChannelsRow.tsx'
import { useBarHost } from '../use-bar-host.ts'
import { CadenceTab } from './CadenceTab.tsx'

export function CadencePanel({ builder }: PanelProps) {
  const { head, list, page, cadence, channels, settings, editable } = builder
  const { openScreen } = useFrame()
  return (
    <>
      <CadenceTab
        head={head}
        pageTimeZone={list.pageTimeZone}
        editor={cadence}
        settings={settings}
        editable={editable}
        channels={
          <ChannelsRow
            editor={channels}
            mayEdit={editable}
            ended={head.state === 'ended'}
            onConnect={
              accessAtLeast(page.access, CONNECT_CHANNELS_ACCESS)
                ? () => openScreen('connections', { pageId: page.id })
                : undefined
            }
          />
        }
        onChangeEndDate={builder.changeEndDate}
      />
      <EditorBar editor={channels} kind="channels" label={t('Unsaved Channels')} saveName="Save Channels" />
      <EditorBar editor={cadence} kind="cadence" label={t('Unsaved Cadence')} saveName="Save Cadence" />
    </>
  )
}

type EditorBarProps = Pick<SaveBarProps, 'kind' | 'label' | 'saveName'> & {
  readonly editor: Builder['cadence' | 'channels']
}

function EditorBar({ editor, ...names }: EditorBarProps) {
  const host = useBarHost()
  const { dirty, bar, canSave, saving, discard, save } = editor
  return (
    <Presence>
      {dirty && (
        <SaveBar
          {...names}
          {...bar}
          host={host}
          canSave={canSave}
          saving={saving}
          onDiscard={discard}
          onSave={save}
        />
      )}
    </Presence>
  )
}
