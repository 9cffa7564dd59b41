import { t } from '@vellora/records/core/words.ts'
import { FilledText } from '../shared/FilledText.tsx'
import { OutsideLink } from '../shared/OutsideLink.tsx'

const ADDRESSES = {
  terms: 'https://www.youtube.com/t/terms',
  privacy: 'https://policies.google.com/privacy',
  account: 'https://myaccount.google.com/permissions',
}

/** What YouTube asks an application to say before its login. `className` styles the notice and its links. */
export function YouTubeTermsNotice({ className }: { readonly className?: string }) {
  return (
    <p className={className}>
      <FilledText
        text={t(
          "Connecting YouTube means you agree to the {terms}, and the {privacy} applies. You can take Vellora's access back in your {account}.",
        )}
        places={{
          terms: <OutsideLink href={ADDRESSES.terms}>{t('YouTube Terms of Service')}</OutsideLink>,
          privacy: <OutsideLink href={ADDRESSES.privacy}>{t('Google Privacy Policy')}</OutsideLink>,
          account: <OutsideLink href={ADDRESSES.account}>{t('Google Account')}</OutsideLink>,
        }}
      />
    </p>
  )
}
