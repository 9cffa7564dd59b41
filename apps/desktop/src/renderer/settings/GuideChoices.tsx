/*
 * Draws the Help settings: a switch for guides opening by themselves on new screens, and a button
 * that makes each guide open again. Both act on the choices that useGuides hands out, and the only
 * state kept here is whether the Done line shows.
 */
import { t } from '@vellora/records/core/words.ts'
import { useState } from 'react'
import { useGuides } from '../guides/GuideProvider.tsx'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Switch } from '../kit/controls/Switch.tsx'
import { RowList } from '../kit/display/Card.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { Row } from '../kit/display/Row.tsx'

/** The Help section: whether guides open by themselves, and seeing them all again. */
export function GuideChoices() {
  // Until known is true the switch shows as busy and the button does nothing.
  const { known, showOnNewScreens, setShowOnNewScreens, seeAllAgain } = useGuides().choices
  // The status element is always in the page and only its text comes and goes, which lets a screen
  // reader announce the Done line.
  const [isDone, setDone] = useState(false)
  const title = t('Show guides on new screens')
  return (
    <section>
      <SectionHead
        title={<span {...guideTarget('settings.guides')}>{t('Help')}</span>}
        lead={t('For you, on this computer')}
        size="card"
      />
      <RowList {...guideTarget('settings.guides')}>
        <Row
          title={title}
          note={t(
            "A screen's guide opens by itself the first time you open it. The ? button shows it again whenever you want.",
          )}
        >
          <Switch
            on={showOnNewScreens}
            label={title}
            busy={!known}
            onChange={on => {
              // The Done line says guides will open again, which turning the switch off can make
              // untrue, so a change of the switch takes it away.
              setDone(false)
              setShowOnNewScreens(on)
            }}
          />
        </Row>
        <Row
          title={t('Guides you have seen')}
          note={
            <>
              {t("Every screen's guide opens again the first time you open that screen.")}{' '}
              <b role="status">
                {isDone && t('Done. Each guide opens again the first time you open its screen.')}
              </b>
            </>
          }
        >
          <Button
            size="sm"
            aria-disabled={!known}
            onClick={() => {
              // The button is marked with aria-disabled, which by itself doesn't stop a click as
              // disabled would, so the press is turned away here.
              if (!known) return
              seeAllAgain()
              setDone(true)
            }}
          >
            {t('See all guides again')}
          </Button>
        </Row>
      </RowList>
    </section>
  )
}
