import { t } from '@vellora/records/core/words.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import { pageScopeOf } from '@vellora/records/people/page-choices.ts'
import { Toast } from '../kit/Toast.tsx'
import { PageTile } from '../shared/PageTile.tsx'
import { accessWords } from './access-words.ts'
import { useFrame } from './frame-context.ts'
import { NameLines } from './NameLines.tsx'
import './PagesScreen.css'

/** The person's Pages, and what they may do on each. */
export function PagesScreen() {
  const { pages } = useFrame()
  if (pages.phase === 'loading') return <div className="pages" aria-busy="true" />
  if (pages.phase === 'failed') {
    return (
      <Toast
        tone="error"
        title={t('Vellora could not read your Pages')}
        text={pages.message}
        action={pages.retryable ? { label: t('Try again'), onPress: pages.reload } : undefined}
      />
    )
  }
  if (pages.value.length === 0) {
    return (
      <div className="empty">
        <h2>{t('You are not on a Page yet')}</h2>
        <p>{t('A Page you make or join shows here.')}</p>
      </div>
    )
  }
  return (
    <ul className="pages">
      {pages.value.map(page => (
        <PageCard key={page.id} page={page} />
      ))}
    </ul>
  )
}

function PageCard({ page }: { readonly page: MyPage }) {
  const { scope, choose } = useFrame()
  const isChosen = scope.kind === 'page' && scope.pageId === page.id
  return (
    <li>
      <button
        type="button"
        className="page-card"
        aria-pressed={isChosen}
        onClick={() => choose(pageScopeOf(page.id))}
      >
        <PageTile {...page} large />
        <NameLines name={page.name} note={accessWords(page.access)} />
      </button>
    </li>
  )
}
