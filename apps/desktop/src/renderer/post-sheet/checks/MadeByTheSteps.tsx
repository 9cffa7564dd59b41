import { servedAddress } from '@vellora/records/core/served-address.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import type { TrialMadeFile } from '@vellora/records/post-sheet/trial-made-files.ts'
import { stepName } from '@vellora/records/recipes/step-name.ts'
import { useEffect, useRef, useState } from 'react'
import { Button } from '../../kit/controls/Button.tsx'
import { Presence } from '../../kit/motion/Presence.tsx'
import { LibraryPlayer } from '../../library/asset/LibraryPlayer.tsx'
import { trialMadeAddress } from '../../shared/posts/media-addresses.ts'
import type { PostRef } from '../../shared/posts/post-sheet-opener.ts'
import { SheetDialog } from '../SheetDialog.tsx'

const PAGE = { width: 1080, height: 1920 }

/** What a test Post left in place of a video. Only a voice or a page can be shown. */
export function MadeByTheSteps({
  files,
  pageId,
  postId,
}: PostRef & { readonly files: readonly TrialMadeFile[] }) {
  const [opened, setOpened] = useState<TrialMadeFile>()
  const listed = files.filter(({ kind }) => kind !== 'file')
  return (
    <>
      <p role="status" className="vl-well">
        {tn(
          files.length,
          'Its steps made one file, and no video to check.',
          'Its steps made {count} files, and no video to check.',
        )}
      </p>
      {listed.length > 0 && (
        <ul className="ps-list vl-rows" aria-label={t('Made by the steps')}>
          {listed.map(file => {
            const name = stepName(file.step.name)
            return (
              <li key={file.path} className="ps-channel">
                <b>{name}</b>
                <span className="ps-grows vl-small vl-muted">
                  {file.kind === 'voice' ? t('A voice') : t('A page')}
                </span>
                {file.kind === 'voice' ? (
                  <div className="ps-under">
                    <LibraryPlayer
                      kind="mp3"
                      asset={{ id: file.step.id, pageId, type: 'audio', name: t('{name} voice', { name }) }}
                      address={trialMadeAddress(postId, file.path)}
                    />
                  </div>
                ) : (
                  <Button
                    size="sm"
                    icon="eye"
                    aria-label={t('Open page made by {name}', { name })}
                    onClick={() => setOpened(file)}
                  >
                    {t('Open page')}
                  </Button>
                )}
              </li>
            )
          })}
        </ul>
      )}
      <Presence>
        {opened && (
          <StepPageDialog
            address={trialMadeAddress(postId, opened.path)}
            title={stepName(opened.step.name)}
            onClose={() => setOpened(undefined)}
          />
        )}
      </Presence>
    </>
  )
}

function StepPageDialog({
  address,
  title,
  onClose,
}: {
  readonly address: string
  readonly title: string
  readonly onClose: () => void
}) {
  const stage = useRef<HTMLDivElement>(null)
  const [scale, setScale] = useState<number>()
  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => entry && setScale(entry.contentRect.width / PAGE.width))
    if (stage.current) observer.observe(stage.current)
    return () => observer.disconnect()
  }, [])
  return (
    <SheetDialog
      title={title}
      onClose={onClose}
      foot={
        <Button variant="ghost" onClick={onClose}>
          {t('Close')}
        </Button>
      }
    >
      <div ref={stage} className="ps-page-stage" dir="ltr">
        <iframe
          {...PAGE}
          title={title}
          src={servedAddress(address)}
          sandbox="allow-scripts"
          referrerPolicy="no-referrer"
          tabIndex={-1}
          hidden={scale === undefined}
          style={{ scale: String(scale ?? 1) }}
        />
      </div>
    </SheetDialog>
  )
}
