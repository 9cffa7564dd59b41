import { type Platform, platformName } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import { captionsMissingCredit } from '@vellora/records/footage/clip/clip-credit.ts'
import { captionRule } from '@vellora/records/posts/captions/caption-rules.ts'
import { hashtagCount, platformHashtagsMax } from '@vellora/records/posts/captions/hashtags.ts'
import type { CaptionKey, PlatformTexts } from '@vellora/records/posts/captions/platform-texts.ts'
import { publishedCaption, type VersionCaptions } from '@vellora/records/posts/captions/published-captions.ts'
import { linkSpans } from '@vellora/records/posts/captions/text-links.ts'
import { X_LINK_WARNING } from '@vellora/records/posts/captions/x-caption.ts'
import { Fragment, type ReactNode, useId } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { classNames } from '../kit/class-names.ts'
import { Button } from '../kit/controls/Button.tsx'
import { typedDirection } from '../kit/controls/typed-direction.ts'
import { Notice } from '../kit/display/Notice.tsx'
import { PlatformMark } from '../kit/display/PlatformMark.tsx'
import type { CaptionDraft } from '../logic/posts/caption-drafts.ts'

type BoxProps = {
  readonly platform: Platform
  readonly version: VersionCaptions
  readonly drafts: PlatformTexts
  readonly unsent: readonly CaptionDraft[]
  readonly writable: boolean
  readonly busy: boolean
  readonly isTicked: boolean
  readonly isGuided: boolean
  /** Of a Clip. */
  readonly creator: string | undefined
  readonly onWrite: (key: CaptionKey, text: string) => void
  readonly children?: ReactNode
}

type DrawnField = ReturnType<typeof drawnField>
type Note = { readonly text: string; readonly isProblem: boolean }

export function CaptionBox(box: BoxProps) {
  const { platform, writable, busy, isGuided, unsent, onWrite, children } = box
  const notesId = useId()
  const keys: readonly CaptionKey[] = platform === 'youtube' ? ['youtube', 'youtube_description'] : [platform]
  const fields = keys.map(key => drawnField(key, box))
  const only = fields.length === 1 ? fields[0] : undefined
  const notes = notesOf(fields, box)
  return (
    <div className="ps-caption">
      <div
        className={classNames(
          'ps-capbox',
          !writable && 'ps-capbox-read',
          fields.some(({ marked }) => marked) && 'ps-capbox-edited',
          fields.some(({ needed }) => needed) && 'ps-capbox-needed',
        )}
        {...(isGuided && guideTarget('post-sheet.captions'))}
      >
        {fields.map(field => {
          const { key, rule, shown, needed } = field
          const isTitle = key === 'youtube'
          return (
            <Fragment key={key}>
              {!only && (
                <div className="ps-line vl-small">
                  <b>{isTitle ? t('Title') : t('Description')}</b>
                  <Meta field={field} />
                </div>
              )}
              <textarea
                dir={typedDirection(shown, 'auto')}
                className={classNames(isTitle && 'ps-cap-title')}
                aria-label={rule.label}
                aria-invalid={needed}
                aria-describedby={notes.length > 0 ? notesId : undefined}
                value={shown}
                readOnly={!writable || busy}
                onChange={({ target: { value } }) =>
                  onWrite(key, isTitle ? value.replace(/\n/g, ' ') : value)
                }
              />
            </Fragment>
          )
        })}
        <div className="ps-line vl-small">
          <PlatformMark platform={platform} size="sm" decorative />
          <b>{only ? only.rule.label : platformName(platform)}</b>
          {only && <Meta field={only} />}
        </div>
        {children}
      </div>
      {fields.flatMap(({ key, changed }) =>
        unsent
          .filter(draft => draft.key === key)
          .map(({ text }) => (
            <UnsentCaption
              key={`${key} ${text}`}
              text={text}
              onUse={writable && !busy && !changed ? () => onWrite(key, text) : undefined}
            />
          )),
      )}
      {notes.length > 0 && (
        <div id={notesId} className="vl-small">
          {notes.map(({ text, isProblem }) => (
            <p key={text} className={isProblem ? 'ps-over' : 'vl-muted'}>
              {text}
            </p>
          ))}
        </div>
      )}
    </div>
  )
}

type UnsentProps = {
  readonly text: string
  /** Puts it in the place of what somebody else saved. */
  readonly onUse: (() => void) | undefined
}

/** What was typed stays in sight when another Member saves the caption, or moves the Post on, meanwhile. */
function UnsentCaption({ text, onUse }: UnsentProps) {
  return (
    <Notice
      tone="approval"
      lead={t('What you wrote was not saved.')}
      action={
        onUse && (
          <Button size="sm" onClick={onUse}>
            {t('Use it instead')}
          </Button>
        )
      }
    >
      <p dir="auto" className="ps-unsent">
        {text}
      </p>
    </Notice>
  )
}

function Meta({ field: { marked, count, rule } }: { readonly field: DrawnField }) {
  return (
    <>
      {marked && <span className="vl-muted">{t('Edited')}</span>}
      <span className={classNames('ps-end vl-tabular', count > rule.limit ? 'ps-over' : 'vl-muted')}>
        <bdi dir="ltr">{`${count} / ${rule.limit}`}</bdi>
      </span>
    </>
  )
}

function drawnField(key: CaptionKey, { version, drafts, writable, isTicked }: BoxProps) {
  const rule = captionRule(key)
  const text = publishedCaption(version, key)
  const shown = drafts[key] ?? text
  const changed = shown.trim() !== text.trim()
  const count = rule.count(shown.trim())
  const marked = changed || version.editedCaptions[key] !== undefined
  return {
    key,
    rule,
    shown,
    changed,
    count,
    marked,
    needed: writable && isTicked && key === 'youtube' && count === 0,
  }
}

function notesOf(fields: readonly DrawnField[], { platform, writable, creator }: BoxProps): readonly Note[] {
  const written = Object.fromEntries(
    fields.filter(({ changed }) => changed).map(({ key, shown }) => [key, shown]),
  )
  const most = platformHashtagsMax(platform)
  const problems = [
    fields.some(({ needed }) => needed) && t('YouTube needs a title.'),
    creator !== undefined &&
      captionsMissingCredit(written, creator).length > 0 &&
      t('This caption no longer names {creator}, who made the Clip.', { creator }),
    writable &&
      most !== undefined &&
      fields.some(({ shown }) => hashtagCount(shown) > most) &&
      t('Use at most {most} hashtags on {platform}.', { platform: platformName(platform), most }),
  ]
  const hasLink = platform === 'x' && fields.some(({ shown }) => linkSpans(shown).length > 0)
  return [
    ...problems.flatMap(text => (text ? { text, isProblem: true } : [])),
    ...(hasLink ? [{ text: t(X_LINK_WARNING), isProblem: false }] : []),
  ]
}
