/*
 * Shows where Clips are taken from and which Pipeline they go to, as a summary row that opens a
 * sheet for changing both. The row reads the setting; the sheet lays what the user touched over
 * it, reads the Pipelines to choose from, and saves folder and Pipeline together. The saved view
 * goes back to the row, which closes the sheet, reads again and shows a toast. Unsaved changes
 * live in the sheet alone and go when it closes.
 */
import { t } from '@vellora/records/core/words.ts'
import type { ClipPipeline, HandoffSetting, HandoffView } from '@vellora/records/footage/clip/handoff.ts'
import { useId, useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { ChoiceRow } from '../kit/controls/ChoiceRow.tsx'
import { SaveBar } from '../kit/controls/SaveBar.tsx'
import { Notice } from '../kit/display/Notice.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { LoadingLine } from '../kit/display/StateBoxes.tsx'
import { SummaryRow } from '../kit/display/SummaryRow.tsx'
import { useBarHosts } from '../kit/layers/bar-hosts.ts'
import { SideSheet } from '../kit/layers/SideSheet.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { type ReadState, useRead } from '../kit/state/use-read.ts'
import { SETTINGS_CHANGED } from '../shared/change-notices.ts'
import { runListedAction } from '../shared/listed-action.ts'
import { useCall } from '../shared/use-call.ts'
import {
  clipPipelineKey,
  type HandoffEdit,
  handoffEditOf,
  handoffEditWords,
  handoffRowWords,
  handoffSavedWords,
  savedPipelineIsGone,
} from './handoff-edit-words.ts'
import { Problem } from './SettingsProblem.tsx'
import type { SettingsToast } from './settings-toast.ts'
import './ClipsRow.css'

export function ClipsRow({ toast }: { readonly toast: SettingsToast }) {
  const { settings } = window.vellora
  const view = useRead(() => settings.handoff(), 'handoff', {
    refreshOnFocus: true,
    refreshOn: SETTINGS_CHANGED,
  })
  // Used just for the words of the row. While it is loading or has failed, `handoffRowWords` gets
  // undefined for it, and the row raises no alert of its own about it.
  const choices = useRead(() => settings.handoffChoices(), 'handoff-choices-row', { refreshOnFocus: true })
  const [isOpen, setOpen] = useState(false)
  const words = view.phase === 'ready' ? handoffRowWords(view.value, valueIn(choices)) : undefined
  const summary =
    view.phase === 'failed' ? (
      <span role="alert" className="vl-row-problem">
        {view.message}
      </span>
    ) : (
      words?.line
    )

  // One press has three outcomes: it opens the sheet when the setting is read, tries again after a
  // failure, and does nothing while loading.
  function press() {
    if (view.phase === 'ready') setOpen(true)
    else if (view.phase === 'failed') view.reload()
  }

  // The toast is worded from the answer to the save and does not wait for the reads. Both reads
  // are reloaded because the row's line is made from the two together; one that is still loading
  // is left to finish.
  function saved(next: HandoffView) {
    const { title, text } = handoffSavedWords(next)
    setOpen(false)
    for (const read of [view, choices]) if (read.phase !== 'loading') read.reload()
    toast(title, text)
  }

  // The sheet needs `view.value`, so it is drawn only while the view is ready, even if `isOpen` is
  // true.
  return (
    <>
      <SummaryRow
        title={t('Clips from Snipwell')}
        summary={summary}
        problem={words?.isProblem ? words.line : null}
        aria-busy={view.phase === 'loading'}
        data-part="clips"
        onOpen={press}
      />
      <Presence>
        {isOpen && view.phase === 'ready' && (
          <SideSheet
            title={t('Clips from Snipwell')}
            lead={t(
              'Snipwell drops each Clip in a folder. Vellora takes the Clips from there and makes each one a Post of the Pipeline you choose.',
            )}
            onClose={() => setOpen(false)}
          >
            <ClipsSheet {...view.value} onSaved={saved} />
          </SideSheet>
        )}
      </Presence>
    </>
  )
}

function ClipsSheet({
  setting,
  folderThere,
  onSaved,
}: HandoffView & { readonly onSaved: (view: HandoffView) => void }) {
  const { settings } = window.vellora
  const read = useRead(() => settings.handoffChoices(), 'handoff-choices')
  // Holds the touched fields alone. A field that is missing here follows the setting, while one
  // set to null overrides it.
  const [typed, setTyped] = useState<Partial<HandoffEdit>>({})
  // What was not touched here follows the setting, which the agent may change meanwhile.
  const edit = { ...handoffEditOf(setting), ...typed }
  const picking = useCall()
  const saving = useCall()
  // The last host in the list, or undefined when there is none.
  const host = useBarHosts().at(-1)
  // Until the list is read, the saved Pipeline stands for it.
  const choices = valueIn(read) ?? (setting ? [setting] : [])
  const words = handoffEditWords(setting, edit, choices)
  // A problem from picking a folder hides one from saving, so each action clears the other's old
  // problem before it starts.
  const problem = picking.problem ?? saving.problem

  /** Without an argument, all that was changed here goes. */
  function change(next?: typeof typed) {
    picking.clear()
    saving.clear()
    // Changes add up: a folder and then a Pipeline leaves both typed. "Stop taking Clips" passes
    // `handoffEditOf(null)`, which is not the same as passing nothing: it types in the values of
    // an absent setting and so makes an unsaved change, while `change()` goes back to the saved
    // one.
    setTyped(before => (next ? { ...before, ...next } : {}))
  }

  async function chooseFolder() {
    saving.clear()
    // The picker is given the folder in the edit, or the saved one when the edit has none, as
    // after "Stop taking Clips".
    const answer = await picking.run(() => settings.chooseHandoffFolder(edit.folder ?? setting?.folder))
    // Without a folder in the answer the edit stays as it was.
    if (answer?.value.folder) change({ folder: answer.value.folder })
  }

  async function save() {
    // The edit holds just a key, so the Pipeline is looked up again to get its two ids. A key that
    // is not in the list finds nothing.
    const chosen = choices.find(choice => clipPipelineKey(choice) === edit.pipeline)
    const { folder } = edit
    // Sent whole or as null: a folder without a Pipeline, or the reverse, gives null and not half
    // a setting.
    const next = chosen && folder ? { folder, pageId: chosen.pageId, pipelineId: chosen.pipelineId } : null
    // Otherwise an old problem from the folder picker would stay in front of one from this save.
    picking.clear()
    const answer = await saving.run(() =>
      runListedAction('change_computer_settings', {}, () => settings.changeHandoff(next)),
    )
    // Without an answer the sheet stays open and keeps what was typed, so the user can save again.
    if (answer) onSaved(answer.value)
  }

  // `folderThere` tells about the saved folder, so the warning is shown only while the edit still
  // has that folder. With no setting the comparison is undefined against null, which is false, and
  // no warning appears. The save bar also comes up for a problem without any change, and then
  // `canSave` falls back to false.
  return (
    <>
      <section className="clips-section">
        <SectionHead
          size="card"
          title={t('Handoff folder')}
          lead={t(
            'Where Snipwell drops its Clips. Vellora only reads it: it never changes, moves or deletes anything in that folder.',
          )}
        />
        <div className="clips-folder vl-well">
          {edit.folder === null ? (
            <span className="vl-muted">{t('No folder chosen')}</span>
          ) : (
            <bdi dir="ltr">{edit.folder}</bdi>
          )}
          <Button size="sm" icon="folder" disabled={saving.isBusy} onClick={() => void chooseFolder()}>
            {edit.folder === null ? t('Choose folder') : t('Change folder')}
          </Button>
        </div>
        <p className="vl-small vl-muted">
          {t(
            'Vellora looks there every 15 minutes, and each time it starts. A Clip that is still being written waits until it is whole.',
          )}
        </p>
        {setting?.folder === edit.folder && !folderThere && (
          <Problem message={t('The folder is not there')} />
        )}
      </section>
      <PipelineChoice
        read={read}
        choices={choices}
        saved={setting}
        chosen={edit.pipeline}
        disabled={saving.isBusy}
        onChoose={pipeline => change({ pipeline })}
      />
      {setting && (edit.folder !== null || edit.pipeline !== null) && (
        <div>
          <Button size="sm" disabled={saving.isBusy} onClick={() => change(handoffEditOf(null))}>
            {t('Stop taking Clips')}
          </Button>
        </div>
      )}
      <Presence>
        {(words || problem) && (
          <SaveBar
            host={host}
            kind="handoff"
            label={t('Unsaved Clips from Snipwell change')}
            text={problem ?? words?.text ?? ''}
            isProblem={problem !== undefined}
            saveName="Save"
            canSave={words?.canSave ?? false}
            saving={saving.isBusy}
            onDiscard={() => change()}
            onSave={save}
          />
        )}
      </Presence>
    </>
  )
}

type PipelineChoiceProps = {
  readonly read: ReadState<readonly ClipPipeline[]>
  readonly choices: readonly ClipPipeline[]
  /**
   * The stored setting and not the edit: the notice about a Pipeline that is gone speaks of what
   * is saved, whatever is picked now.
   */
  readonly saved: HandoffSetting | null
  /**
   * A key made by `clipPipelineKey`, compared with the key of each choice. Null leaves every row
   * unpicked.
   */
  readonly chosen: string | null
  readonly disabled: boolean
  readonly onChoose: (key: string) => void
}

function PipelineChoice({ read, choices, saved, chosen, disabled, onChoose }: PipelineChoiceProps) {
  const titleId = useId()
  // The loading line is left out when there is a setting, because its Pipeline already stands in
  // the list. "No Pipeline" waits for `ready`, so a failed read is not taken for an empty list.
  // All rows share `titleId` as their `name`, which makes them one radio group.
  return (
    <section className="clips-section">
      <SectionHead
        size="card"
        titleId={titleId}
        title={t('Clip Pipeline')}
        lead={t(
          'The Pipeline each Clip becomes a Post of. Only Pipelines made from Clips, on Pages where you can make Posts, are here.',
        )}
      />
      {read.phase === 'loading' && !saved && <LoadingLine>{t('Reading your Pipelines')}</LoadingLine>}
      {read.phase === 'failed' && (
        <Problem message={read.message} onRetry={read.retryable ? read.reload : undefined} />
      )}
      {saved && savedPipelineIsGone(saved, valueIn(read)) && (
        <Notice tone="waiting" role="status">
          {t(
            '{pipeline} is gone, or you no longer make Posts on its Page. No Clips are taken until you choose another.',
            {
              pipeline: saved.pipelineName,
            },
          )}
        </Notice>
      )}
      {read.phase === 'ready' && choices.length === 0 && (
        <p className="vl-muted">
          {t(
            'No Pipeline makes Posts from Clips yet. On a Page where you can make Posts, make a Reel Pipeline and choose Made from: Clips from Snipwell.',
          )}
        </p>
      )}
      {choices.length > 0 && (
        <div role="radiogroup" aria-labelledby={titleId} className="clips-section">
          {choices.map(choice => (
            <ChoiceRow
              key={clipPipelineKey(choice)}
              name={titleId}
              title={<bdi>{choice.pipelineName}</bdi>}
              note={<bdi>{choice.pageName}</bdi>}
              checked={clipPipelineKey(choice) === chosen}
              disabled={disabled}
              onChange={() => onChoose(clipPipelineKey(choice))}
            />
          ))}
        </div>
      )}
    </section>
  )
}

function valueIn<Value>(read: ReadState<Value>): Value | undefined {
  return read.phase === 'ready' ? read.value : undefined
}
