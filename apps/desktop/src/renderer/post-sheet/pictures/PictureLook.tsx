import { t } from '@vellora/records/core/words.ts'
import type { VersionPicture } from '@vellora/records/making/picture-list.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import { useEffect, useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { pictureEditRules, picturesLayout } from '../../logic/posts/post-pictures.ts'
import { PicturePhone, phoneAccount } from '../../shared/phone/PicturePhone.tsx'
import { ApprovedStamp } from '../../shared/posts/ApprovedStamp.tsx'
import { OpenFullScreenButton } from '../../shared/posts/OpenFullScreenButton.tsx'
import type { PictureActions } from '../actions/material-actions.ts'
import { DownloadButton } from '../DownloadButton.tsx'
import { LookTabs, useLookTabs } from './LookTabs.tsx'
import { PictureEditor } from './PictureEditor.tsx'
import { phonePictures, usePostPictures } from './post-pictures.ts'

type PictureLookProps = {
  readonly post: PostSheet
  readonly version: PostVersion
  readonly stamped: boolean
  readonly editable: boolean
  readonly actions: PictureActions
}

export function PictureLook({ post, version, stamped, editable, actions }: PictureLookProps) {
  const { id, pageId, format, pictures: rule } = post
  const { number } = version
  const ask = { pageId, postId: id, version: number }
  const { list, failed, set, reload } = usePostPictures(ask, version.pictureCount)
  // Another Member's new order leaves the count as it was.
  useEffect(
    () => window.vellora.calendar.onChanged(changed => changed.pageId === pageId && reload?.()),
    [pageId, reload],
  )
  const look = useLookTabs(post.channels)
  const [isEditing, setEditing] = useState(false)
  if (isEditing && !editable) setEditing(false)

  const account = phoneAccount(post, version, look.shown)
  const pictures = phonePictures(ask, list)
  const numbers = list?.map(picture => picture.number) ?? []
  const first = list?.[0]
  const mayEdit = editable && rule && first
  const { note } = picturesLayout(account.platform, pictures.length)

  async function show(answer: Promise<readonly VersionPicture[] | undefined>): Promise<void> {
    const changed = await answer
    if (changed) set(changed)
  }

  return (
    <section className="ps-stack" aria-label={t('As it will look')}>
      <div className="ps-look-head">
        <h3 className="vl-title-3">{t('As it will look')}</h3>
        {mayEdit && (
          <Button
            variant="ghost"
            size="sm"
            icon={isEditing ? 'check' : 'edit'}
            aria-pressed={isEditing}
            disabled={actions.changing}
            onClick={() => setEditing(!isEditing)}
          >
            {isEditing ? t('Done', { sense: 'editing' }) : t('Edit pictures')}
          </Button>
        )}
        {first && (
          <>
            <DownloadButton ask={ask} kind="pictures" name={post.pipelineName} />
            <OpenFullScreenButton
              label={post.pipelineName}
              post={{
                id,
                pageId,
                format,
                cover: { version: number, source: 'agent', ms: null, bytes: first.size },
              }}
            />
          </>
        )}
      </div>
      {isEditing && mayEdit && (
        <PictureEditor
          numbers={numbers}
          pictures={pictures}
          rules={pictureEditRules(rule, numbers.length)}
          busy={actions.changing}
          onMove={order => show(actions.edit(number, numbers, order))}
          onTakeOut={out =>
            show(
              actions.edit(
                number,
                numbers,
                numbers.filter(kept => kept !== out),
              ),
            )
          }
          onAdd={file => show(actions.add(number, file, rule.ratio))}
        />
      )}
      <LookTabs {...look} />
      <div className="ps-stage" aria-busy={!list && !failed}>
        {first ? (
          <PicturePhone {...account} unit="var(--ps-unit)" pictures={pictures} />
        ) : (
          <p className="vl-muted">{failed ?? t('The pictures are being read.')}</p>
        )}
        {stamped && <ApprovedStamp />}
      </div>
      {note && <p className="ps-look-note vl-small vl-muted">{note}</p>}
    </section>
  )
}
