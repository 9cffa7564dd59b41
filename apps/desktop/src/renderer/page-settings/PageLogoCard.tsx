import { describeFileSize } from '@vellora/records/core/file-size.ts'
import { t } from '@vellora/records/core/words.ts'
import { PAGE_LOGO_FILE_MAX_BYTES, pageLogoProblemText } from '@vellora/records/people/page-logo.ts'
import type { PageSettings } from '@vellora/records/people/page-settings.ts'
import { useState } from 'react'
import { Button } from '../kit/controls/Button.tsx'
import { Card } from '../kit/display/Card.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { LogoFileButton } from '../shared/pictures/LogoFileButton.tsx'
import { PageTile } from '../shared/pictures/PageTile.tsx'
import { preparePageLogo } from '../shared/pictures/prepare-page-logo.ts'
import { storePageLogo } from '../shared/pictures/store-page-logo.ts'
import { useCall } from '../shared/use-call.ts'
import { Outcome } from './Outcome.tsx'

type PageLogoCardProps = {
  readonly page: Pick<PageSettings, 'id' | 'name' | 'colour' | 'logo'>
  readonly onChanged: (logo: string | null) => void
}

export function PageLogoCard({ page, onChanged }: PageLogoCardProps) {
  const { id, name, colour, logo } = page
  const [notice, setNotice] = useState<string>()
  const { run, isBusy, problem } = useCall()

  async function upload(file: File) {
    setNotice(undefined)
    const stored = await run(async () => {
      const prepared = await preparePageLogo(file)
      if (prepared.ok) return storePageLogo(id, prepared.png)
      return { ok: false as const, message: pageLogoProblemText(prepared.problem) }
    })
    if (!stored) return
    onChanged(stored.value)
    setNotice(t('Logo changed for everyone on {name}.', { name }))
  }

  async function remove() {
    setNotice(undefined)
    if (!(await run(() => window.vellora.pageLogo.remove(id)))) return
    onChanged(null)
    setNotice(t('Logo removed. {name} shows its initials again.', { name }))
  }

  return (
    <Card as="section">
      <SectionHead title={t('Logo')} size="card" />
      <div className="page-logo-choice">
        <PageTile name={name} colour={colour} page={page} large />
        <div>
          <p>
            {t(
              "Shown instead of the initials wherever the Page's tile is: the switcher, Home, the Calendar, notifications and Invitations.",
            )}
          </p>
          <p className="vl-small vl-muted">
            {t('PNG, JPG or SVG, up to {most}. Vellora crops it to a square from the middle.', {
              most: describeFileSize(PAGE_LOGO_FILE_MAX_BYTES),
            })}
          </p>
          <div className="page-logo-buttons">
            <LogoFileButton size="sm" disabled={isBusy} onFile={file => void upload(file)}>
              {logo ? t('Replace logo') : t('Upload logo')}
            </LogoFileButton>
            {logo && (
              <Button variant="ghost" size="sm" disabled={isBusy} onClick={() => void remove()}>
                {t('Remove logo')}
              </Button>
            )}
          </div>
        </div>
      </div>
      <Outcome problem={problem} notice={notice} />
    </Card>
  )
}
