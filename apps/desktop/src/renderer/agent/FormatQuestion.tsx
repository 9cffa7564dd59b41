/*
 * Asks which Format a Pipeline should make, with one radio card for each Format. The pick, and
 * whether the question is open or busy, come in as props, and FormatCard turns Formats into the
 * indexes that OptionCard compares. Each card also tells where its Format can and cannot post,
 * once in marks for the eye and once in a sentence for screen readers.
 */
import { PLATFORMS, platformName } from '@vellora/records/channels/channel.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { t } from '@vellora/records/core/words.ts'
import { FORMAT_CARD_LINES } from '@vellora/records/planning/planning-format.ts'
import {
  FORMAT_LEAVES_OUT,
  FORMAT_NAMES,
  FORMAT_PLATFORMS,
  PIPELINE_FORMATS,
  type PipelineFormat,
} from '@vellora/records/posts/pipeline-format.ts'
import { useId } from 'react'
import { moveAmongRadios } from '../kit/controls/radio-keys.ts'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import { FormatMark } from '../shared/posts/FormatPill.tsx'
import { OptionCard } from './ChoiceCards.tsx'

type FormatQuestionProps = {
  /**
   * Null until a Format is chosen. The note on how to change it needs a pick and a closed
   * question.
   */
  readonly picked: PipelineFormat | null
  readonly open: boolean
  readonly busy: boolean
  readonly onPick: (format: PipelineFormat) => void
}

export function FormatQuestion(props: FormatQuestionProps) {
  // Makes the question the description of the radio group, whose own label is just the word
  // Format.
  const questionId = useId()
  return (
    <div className="choice-set">
      <div>
        <p id={questionId} className="vl-strong">
          {t('What kind of Posts should it make?')}
        </p>
        <p className="vl-small vl-muted">
          {t('A Pipeline makes one Format, and that decides where it can post.')}
        </p>
      </div>
      <div
        className="choice-cards"
        role="radiogroup"
        aria-label={t('Format')}
        aria-describedby={questionId}
        aria-disabled={!props.open || props.busy}
        onKeyDown={moveAmongRadios}
      >
        {PIPELINE_FORMATS.map(format => (
          <FormatCard key={format} format={format} {...props} />
        ))}
      </div>
      {!props.open && props.picked && (
        <p className="vl-small vl-muted">
          {t('This chat plans in the Format you chose. To change it, write “another Format” below.')}
        </p>
      )}
    </div>
  )
}

function FormatCard({
  format,
  picked,
  open,
  busy,
  onPick,
}: FormatQuestionProps & { readonly format: PipelineFormat }) {
  // Allowed and left split the platforms in two, and both are drawn, so a card also shows what
  // choosing it gives up.
  const allowed = FORMAT_PLATFORMS[format]
  const left = PLATFORMS.filter(platform => !allowed.includes(platform))
  // A Format may have no entry among the reasons, and the fallback keeps t from being called with
  // undefined.
  const reason = t(FORMAT_LEAVES_OUT[format] ?? '')
  const posts = t('Posts to {platforms}.', { platforms: joinedWithAnd(allowed.map(platformName)) })
  // With A and B allowed and C left out, the sentence reads "Posts to A and B. Not C:" and then
  // the reason. With nothing left out it stops after the first part.
  const platformsLine =
    left.length === 0
      ? posts
      : t('{posts} Not {platforms}: {reason}', {
          posts,
          platforms: joinedWithAnd(left.map(platformName)),
          reason,
        })
  // A null pick must stay null, as OptionCard takes that for nothing chosen, while index 0 is a
  // real pick of the first Format. The index comes from the same list the cards are drawn from, so
  // the first card is also the one Tab reaches before a pick. The unseen words start with a space
  // because they follow the line directly.
  return (
    <OptionCard
      index={PIPELINE_FORMATS.indexOf(format)}
      picked={picked && PIPELINE_FORMATS.indexOf(picked)}
      open={open}
      busy={busy}
      format={format}
      mark={<FormatMark format={format} size={14} />}
      title={t(FORMAT_NAMES[format])}
      line={FORMAT_CARD_LINES[format]()}
      unseen={` ${platformsLine}`}
      onPick={() => onPick(format)}
    >
      <span className="choice-tags" aria-hidden="true">
        {allowed.map(platform => (
          <PlatformMark key={platform} platform={platform} decorative title={platformName(platform)} />
        ))}
        {left.map(platform => (
          <PlatformMark
            key={platform}
            className="is-left-out"
            platform={platform}
            decorative
            title={t('{platform} (not for this Format)', {
              platform: platformName(platform),
            })}
          />
        ))}
      </span>
      {reason && (
        <span className="choice-line vl-small vl-muted" aria-hidden="true">
          {reason}
        </span>
      )}
    </OptionCard>
  )
}
