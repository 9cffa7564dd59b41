import { t } from '@vellora/records/core/words.ts'
import { PageHeader, SectionHead } from '../kit/display/PageHeader.tsx'
import { useFrame } from '../shared/frame/frame-context.ts'
import { ChannelsSection } from './ChannelsSection.tsx'
import { PaidToolsSection } from './PaidToolsSection.tsx'
import { YourAi } from './YourAi.tsx'

export function ConnectionsScreen() {
  const { page, pages } = useFrame()
  const hasPages = pages.phase === 'ready' && pages.value.length > 0
  return (
    <>
      <PageHeader title={t('Connections')} />
      {page ? (
        <ChannelsSection key={page.id} page={page} />
      ) : (
        <SectionHead
          title={t('Channels')}
          lead={
            hasPages
              ? t('Choose a Page in the switcher to see its Channels.')
              : t('Make a Page, then connect the Channels it posts to here.')
          }
        />
      )}
      <YourAi />
      <PaidToolsSection />
    </>
  )
}
