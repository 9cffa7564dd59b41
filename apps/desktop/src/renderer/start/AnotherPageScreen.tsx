import { t } from '@vellora/records/core/words.ts'
import { FIRST_RUN_COLOURS } from '@vellora/records/people/first-run.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { samePageColour } from '@vellora/records/people/page-settings.ts'
import { useState } from 'react'
import { FirstRunFrame } from './FirstRunFrame.tsx'
import { type MadePage, NEW_PAGE, PageStep } from './PageStep.tsx'

type AnotherPageScreenProps = {
  /** Those that the person has. */
  readonly pages: readonly MyPage[]
  readonly username: string
  readonly onMade: () => void
  readonly onCancel: () => void
  readonly onOpen: (pageId: string) => void
}

/** "New Page": the wizard's Page step on its own. */
export function AnotherPageScreen({ pages, username, onMade, onCancel, onOpen }: AnotherPageScreenProps) {
  const [made, setMade] = useState<MadePage>()
  const [draft, setDraft] = useState({ ...NEW_PAGE, colour: unusedColour(pages) })
  return (
    <FirstRunFrame
      rail={[{ step: 'page', name: t('New Page'), state: 'now' }]}
      username={username}
      foot={t(
        'Once it is made, connect its Channels on Connections and build its Pipelines from the sidebar.',
      )}
    >
      <PageStep
        another
        page={made?.page}
        logoNote={made?.logoNote}
        draft={draft}
        onDraft={setDraft}
        onBack={onCancel}
        onContinue={() => made && onOpen(made.page.id)}
        onMade={next => {
          setMade(next)
          onMade()
          if (!next.logoNote) onOpen(next.page.id)
        }}
      />
    </FirstRunFrame>
  )
}

function unusedColour(pages: readonly MyPage[]): string {
  const isUnused = (colour: string) => !pages.some(page => samePageColour(page.colour, colour))
  return FIRST_RUN_COLOURS.find(({ colour }) => isUnused(colour))?.colour ?? NEW_PAGE.colour
}
