/*
 * Lets the user pick the look and the language of this computer. The settings, the names of those
 * being saved and the `change` call all come from `view`; the tab keeps no copy, so what is
 * selected is what `view` reports. Loading and failure are handled first, because the choices can
 * be drawn only from settings that were read.
 */
import { LANGUAGE_NAMES, LANGUAGES, LOOKS } from '@vellora/records/accounts/computer-settings.ts'
import { t, wordsLanguage } from '@vellora/records/core/words.ts'
import { useId } from 'react'
import { Segmented } from '../kit/controls/Segmented.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { LoadingLine } from '../kit/display/StateBoxes.tsx'
import { LOOK_NAMES } from '../logic/computer-settings.ts'
import { ComputerSettingsProblem } from './SettingsProblem.tsx'
import type { ComputerSettingsView } from './use-computer-settings.ts'

export function AppearanceTab({ view }: { readonly view: ComputerSettingsView }) {
  // Ties the note about starting again to the language choice, so a screen reader reads it with
  // the group.
  const restartNote = useId()
  if (view.phase === 'loading') return <LoadingLine>{t("Reading this computer's settings…")}</LoadingLine>
  if (view.phase === 'failed') return <ComputerSettingsProblem view={view} />
  // `saving` holds setting names, so the look and the language are busy independently of each
  // other.
  const { settings, saving, change } = view
  // The restart comes a moment after the save.
  const isRestarting = saving.has('language') || settings.language !== wordsLanguage()
  // Choosing the option that is already set stops at the comparison and saves nothing. The note
  // becomes a `status` only during the restart, so that it is announced then. The problem box at
  // the end is for a view that is ready, such as after a change that failed.
  return (
    <>
      <section>
        <Segmented
          className="settings-looks"
          role="radiogroup"
          label={t('Appearance')}
          options={LOOKS.map(id => ({
            id,
            label: t(LOOK_NAMES[id]),
            mark: <span className="look-picture" data-shows={id} />,
          }))}
          value={settings.look}
          busy={saving.has('look')}
          onChange={look => look === settings.look || change('look', look)}
        />
        <p className="vl-small vl-muted">
          {t("This is this computer's choice: your other computers keep their own.")}
        </p>
      </section>
      <section>
        <SectionHead title={t('Language')} size="card" />
        <Segmented
          role="radiogroup"
          label={t('Language')}
          aria-describedby={restartNote}
          options={LANGUAGES.map(id => ({ id, label: LANGUAGE_NAMES[id], lang: id }))}
          value={settings.language}
          busy={saving.has('language')}
          onChange={language => language === settings.language || change('language', language)}
        />
        <p id={restartNote} className="vl-small vl-muted" role={isRestarting ? 'status' : undefined}>
          {isRestarting
            ? t('Vellora is starting again in the new language…')
            : t('Vellora starts again to switch language.')}
        </p>
      </section>
      <ComputerSettingsProblem view={view} />
    </>
  )
}
