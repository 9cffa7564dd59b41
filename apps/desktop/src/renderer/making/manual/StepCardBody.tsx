import { isNotBlank, isOneOf } from '@vellora/records/core/parsed.ts'
import { t } from '@vellora/records/core/words.ts'
import { QUOTE_BY_KEYS } from '@vellora/records/making/manual/manual-fields.ts'
import type { CardField, ManualCard } from '@vellora/records/making/manual/manual-making-state.ts'
import { Fragment, type ReactNode } from 'react'
import { Icon } from '../../kit/display/Icon.tsx'
import { ChecksList } from './ChecksList.tsx'
import { editedField, type FieldEditing } from './field-editing.ts'
import { ManualVideoPlayer, VideoFactsList } from './ManualVideoPlayer.tsx'
import { fieldsOfPart, type ManualPart, manualPartsOf } from './manual-parts.ts'
import { useGoesTo } from './manual-screen-state.ts'
import { fileLine } from './manual-words.ts'
import { PlatformHead } from './PlatformCaptionField.tsx'
import { ResultField } from './ResultField.tsx'
import { StepPictures } from './StepPictures.tsx'
import { StepPlayer } from './StepPlayer.tsx'

const PLAYED_ICONS = { sound: 'music', video: 'film' } as const

type BodyProps = Partial<Omit<FieldEditing, 'fields'>> & {
  readonly card: ManualCard | undefined
  /** Without one, or with one that has no keys, the whole card is shown. */
  readonly part?: ManualPart
  readonly title: string
  readonly underFacts?: ReactNode
}

type PartProps = { readonly shown: readonly CardField[]; readonly editing: FieldEditing }

export function StepCardBody({
  card,
  part,
  title,
  underFacts,
  edits = {},
  onEdits = () => {},
  editable = false,
}: BodyProps) {
  if (!card) return <p className="mk-quiet">{t('Nothing to show yet.')}</p>
  const { fields } = card
  const editing = { fields, edits, onEdits, editable }
  const isWhole = !part || part.keys.length === 0
  const parts = isWhole ? manualPartsOf(fields) : [part]
  return (
    <>
      {parts.map(each => {
        const shown = fieldsOfPart(each, fields)
        const isAlone = parts.length === 1 && shown.length === 1
        return (
          <Fragment key={each.id}>
            {parts.length > 1 && shown.length > 1 && (
              <h3 className="mk-group-h vl-label vl-muted">{each.label}</h3>
            )}
            {each.kind === 'platforms' ? (
              <YouTubeWordsPart shown={shown} editing={editing} />
            ) : each.keys.includes('quote') ? (
              <QuotePart shown={shown} editing={editing} />
            ) : (
              shown.map(field => (
                <ResultField
                  key={field.key}
                  field={field}
                  editing={editing}
                  title={isAlone ? title : undefined}
                />
              ))
            )}
          </Fragment>
        )
      })}
      {isWhole && <MadeThings card={card} underFacts={underFacts} />}
    </>
  )
}

/** Who the quote is by stands under it, as a line where it can't be typed over. */
export function QuotePart({ shown, editing }: PartProps) {
  const isBy = ({ key, kind }: CardField) => kind === 'shown' && isOneOf(QUOTE_BY_KEYS, key)
  const by = shown.filter(isBy).flatMap(({ value }) => (typeof value === 'string' && value.trim()) || [])
  return shown
    .filter(field => !isBy(field))
    .map(field =>
      field.key === 'quote' ? (
        <div key={field.key} className="mk-quote">
          <ResultField field={field} editing={editing} />
          {by.length > 0 && <p className="mk-quote-by">{`— ${by.join(', ')}`}</p>}
        </div>
      ) : (
        <ResultField key={field.key} field={field} editing={editing} />
      ),
    )
}

export function YouTubeWordsPart({ shown, editing }: PartProps) {
  const goesTo = useGoesTo()
  const description = editedField(editing, 'youtube_description')?.value
  // Each platform has a caption of its own, and YouTube takes this one only in place of its description.
  const isUnused = ({ key, kind }: CardField) =>
    kind === 'captions' || (key === 'caption' && isNotBlank(description))
  const forYouTube = goesTo('youtube') ? shown.filter(field => !isUnused(field)) : []
  const captions = shown.find(({ kind }) => kind === 'captions')
  return (
    <>
      {forYouTube.length > 0 && (
        <section className="mk-plat" aria-label={t('YouTube title, description and hashtags')}>
          <PlatformHead platform="youtube" />
          {forYouTube.map(field => (
            <ResultField key={field.key} field={field} editing={editing} chipsOf="YouTube" />
          ))}
        </section>
      )}
      {captions && <ResultField field={captions} editing={editing} />}
    </>
  )
}

function MadeThings({ card, underFacts }: { readonly card: ManualCard; readonly underFacts: ReactNode }) {
  const { fields, file, facts, video, pictures, played, checks } = card
  if (fields.length === 0 && !file && !facts && !checks) {
    return <p className="mk-quiet">{t('This step wrote nothing to show.')}</p>
  }
  return (
    <>
      {facts && (
        <div className="mk-video">
          {video && <ManualVideoPlayer key={video.src} video={video} />}
          <div className="mk-video-says">
            <VideoFactsList facts={facts} />
            {underFacts && <div className="mk-video-aside">{underFacts}</div>}
          </div>
        </div>
      )}
      {!facts && file && (
        <p className="mk-file">
          <Icon name={played ? PLAYED_ICONS[played.kind] : 'image'} />
          <bdi>{fileLine(file)}</bdi>
        </p>
      )}
      {played && <StepPlayer key={played.src} played={played} />}
      {pictures && pictures.length > 0 && <StepPictures pictures={pictures} />}
      {checks && <ChecksList report={checks} />}
    </>
  )
}
