import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { pageScopeOf } from '@vellora/records/people/page-choices.ts'
import { Button } from '../kit/controls/Button.tsx'
import { PageHeader } from '../kit/display/PageHeader.tsx'
import { EmptyBox, FailedBox } from '../kit/display/StateBoxes.tsx'
import { accessWords } from '../logic/access-words.ts'
import { SECTIONS, type Section, type SectionId } from '../logic/sections.ts'
import { useFrame } from '../shared/frame/frame-context.ts'
import { PageTile } from '../shared/pictures/PageTile.tsx'
import { NameLines } from './NameLines.tsx'
import './PagesScreen.css'

type PagesScreenProps = { readonly onNewPage: () => void }

/** The person's Pages. It stands in for a screen that shows one Page while none is chosen, and while there is none. */
export function PagesScreen(props: PagesScreenProps) {
  const { section, pages } = useFrame()
  const { name }: Section = SECTIONS[section]
  const isToChoose = pages.phase === 'ready' && openablePages(pages.value, section).length > 0
  return (
    <>
      <PageHeader
        title={t(name)}
        lead={isToChoose && t('This screen shows one Page at a time. Choose one.')}
      />
      <PageCards {...props} />
    </>
  )
}

function PageCards({ onNewPage }: PagesScreenProps) {
  const { pages, section } = useFrame()
  if (pages.phase === 'loading') return <div className="pages" aria-busy="true" />
  if (pages.phase === 'failed') {
    return (
      <FailedBox
        title={t('Vellora could not read your Pages')}
        message={pages.message}
        onRetry={pages.retryable ? pages.reload : undefined}
      />
    )
  }
  if (pages.value.length === 0) {
    return (
      <EmptyBox
        icon="grid"
        title={t('You are not on a Page yet')}
        text={t('Make one, or accept an Invitation in the bell.')}
      >
        <Button variant="primary" size="sm" icon="plus" onClick={onNewPage}>
          {t('New Page')}
        </Button>
      </EmptyBox>
    )
  }
  const openable = openablePages(pages.value, section)
  if (openable.length === 0) {
    return <EmptyBox icon="lock" title={t('Only a Manager can open Page settings')} />
  }
  return (
    <ul className="pages">
      {openable.map(page => (
        <PageCard key={page.id} page={page} />
      ))}
    </ul>
  )
}

function openablePages(pages: readonly MyPage[], section: SectionId): readonly MyPage[] {
  return section === 'page_settings' ? pages.filter(({ access }) => access === 'manager') : pages
}

function PageCard({ page }: { readonly page: MyPage }) {
  const { scope, choose } = useFrame()
  const isChosen = scope.kind === 'page' && scope.pageId === page.id
  return (
    <li>
      <button
        type="button"
        className="page-card vl-card vl-card-padded vl-card-pressable"
        aria-pressed={isChosen}
        onClick={() => choose(pageScopeOf(page.id))}
      >
        <PageTile {...page} page={page} large />
        <NameLines name={page.name} note={accessWords(page.access)} />
      </button>
    </li>
  )
}
