import { t } from '@vellora/records/core/words.ts'
import { CLIP_KIND_NAMES, CLIP_PLATFORM_NAMES, type ClipSummary } from '@vellora/records/footage/clip/clip.ts'
import { Icon } from '../kit/display/Icon.tsx'
import { OutsideLink } from '../shared/OutsideLink.tsx'

export function ClipNote({
  clip: { kind, reason, creator, platform, sourceLink, framing },
}: {
  readonly clip: ClipSummary
}) {
  return (
    <section className="ps-clip vl-well" aria-label={t('Clip')}>
      <div className="ps-line">
        <b className="ps-grows">{t(CLIP_KIND_NAMES[kind])}</b>
        <OutsideLink href={sourceLink}>
          <Icon name="link" size={14} />
          {t('See the moment')}
        </OutsideLink>
      </div>
      {reason.trim() && <p dir="auto">{reason}</p>}
      <p className="vl-small vl-muted">
        {t('By {creator} on {platform}', { creator, platform: CLIP_PLATFORM_NAMES[platform] })}
      </p>
      {framing && <p className="vl-small vl-muted">{t(framing.words)}</p>}
    </section>
  )
}
