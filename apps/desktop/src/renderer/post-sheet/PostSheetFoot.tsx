import { t } from '@vellora/records/core/words.ts'
import type { PostSheet } from '@vellora/records/posts/sheet/post-sheet.ts'
import { postSheetActions } from '@vellora/records/posts/sheet/post-sheet-actions.ts'
import type { PostSheetButton, PostSheetButtonId } from '@vellora/records/posts/sheet/post-sheet-buttons.ts'
import { postGoesOut, postSheetSlotLabel } from '@vellora/records/posts/sheet/post-sheet-times.ts'
import { useRef, useState } from 'react'
import { useFrame } from '../frame/frame-context.ts'
import { SCREENS } from '../frame/screens.ts'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/Button.tsx'
import { Icon } from '../kit/Icon.tsx'
import { PopupMenuHolder } from '../kit/PopupMenu.tsx'
import { localTimeZone } from '../logic/dates.ts'
import { usePostSheetOpener } from './post-sheet-opener.ts'
import type { SheetQuestion } from './SheetQuestions.tsx'
import { isCreditMissing, type SheetActions } from './sheet-actions.ts'
import type { SheetEdits } from './sheet-edits.ts'

type FootProps = {
  readonly post: PostSheet
  readonly edits: SheetEdits
  readonly actions: SheetActions
  readonly busy: boolean
  readonly now: number
  readonly ask: (question: SheetQuestion) => void
}

type MoreMenuItem = PostSheetButton & { readonly run: () => void }

export function PostSheetFootRow({ post, edits, actions, busy, now, ask }: FootProps) {
  const { openScreen } = useFrame()
  const { close } = usePostSheetOpener()
  const leaveFor = (section: 'connections' | 'pipelines') => () => {
    close()
    openScreen(section, { pageId: post.pageId, pipelineId: post.pipelineId })
  }
  const presses: Partial<Record<PostSheetButtonId, () => void>> = {
    approve: () => actions.approveWithSaves(),
    save_approve: () => actions.approveWithSaves(),
    save: () => actions.save(),
    discard: edits.discard,
    approve_post_now: () => ask('approve_post_now'),
    post_now: () => ask('post_now'),
    schedule: () => ask('schedule'),
    save_schedule: () => ask('schedule'),
    redo: () => ask('redo'),
    start_from_scratch: () => ask('scratch'),
    delete: () => ask('delete'),
    pull_back: () => ask('pull_back'),
    ...(!post.manual && { pick_up: () => ask('pick_up') }),
    take_over: () => ask('pick_up'),
    cost_review: () => ask('cost'),
    redo_ok: actions.makeIt,
    let_go: actions.letGo,
    retry: () => actions.retryPublish(),
    publish_now: actions.publishNow,
    retry_making: actions.retryMaking,
    retry_step: () => actions.retryStep(false),
    order_again: () => actions.retryStep(true),
    reconnect: leaveFor('connections'),
    sign_in: leaveFor('connections'),
    ...(SCREENS.pipelines && { raise_cap: leaveFor('pipelines'), change_recipe: leaveFor('pipelines') }),
  }
  const { buttons, note } = footOf(post, edits, now)
  const items = buttons.flatMap(button => {
    const run = presses[button.id]
    return run ? { ...button, run } : []
  })
  if (items.length === 0 && !note) return null

  return (
    <div className="vl-sheet-foot ps-foot" {...guideTarget('post-sheet.approve')}>
      {items
        .filter(({ more }) => !more)
        .map(({ id, label, primary, icon, disabled, title, run }) => (
          <Button
            key={id}
            variant={
              primary ? 'primary' : id === 'delete' || id === 'start_from_scratch' ? 'ghost' : 'secondary'
            }
            destructive={id === 'delete'}
            icon={icon ?? undefined}
            title={title}
            disabled={disabled || busy}
            onClick={() => run()}
          >
            {label}
          </Button>
        ))}
      <MoreMenuButton items={items.filter(({ more }) => more)} disabled={busy} />
      {note && <span className="vl-sheet-note vl-small vl-muted">{note}</span>}
    </div>
  )
}

function MoreMenuButton({
  items,
  disabled,
}: {
  readonly items: readonly MoreMenuItem[]
  readonly disabled: boolean
}) {
  const [place, setPlace] = useState<DOMRect>()
  const button = useRef<HTMLButtonElement>(null)
  // A press outside closes the menu before the click arrives, which would open it again.
  const wasOpen = useRef(false)
  if (items.length === 0) return null
  const entries = items.map(({ id, label, icon, disabled, run }) => ({
    key: id,
    label,
    icon: id === 'delete' ? <Icon name="trash" /> : icon && <Icon name={icon} />,
    danger: id === 'delete',
    disabled,
    run() {
      button.current?.focus()
      run()
    },
  }))
  return (
    <>
      <Button
        ref={button}
        icon="more"
        aria-label={t('More')}
        title={t('More')}
        aria-haspopup="menu"
        aria-expanded={place !== undefined}
        disabled={disabled}
        onPointerDown={() => {
          wasOpen.current = place !== undefined
        }}
        onClick={event => {
          setPlace(wasOpen.current ? undefined : event.currentTarget.getBoundingClientRect())
          wasOpen.current = false
        }}
      />
      <PopupMenuHolder open={place} label={t('More')} entries={entries} onClose={() => setPlace(undefined)} />
    </>
  )
}

function footOf(post: PostSheet, edits: SheetEdits, now: number) {
  const zone = localTimeZone()
  const latest = post.versions.at(-1)
  const { channels, changed } = edits.plan
  const channelTimes = channels.filter(({ included }) => included).map(({ publishAt }) => publishAt)
  return postSheetActions({
    ...post,
    channels: [...channels, ...(post.stories ?? [])],
    slotLabel: postSheetSlotLabel(post.slotAt, now, zone),
    goesOut: postGoesOut({ ...post, channelTimes }, now, zone),
    checks: latest?.checks ?? null,
    fix: latest?.fix ?? null,
    redo: latest?.redo ?? null,
    recipeChange: latest?.recipeChange ?? null,
    costWait: post.costWait ?? null,
    now,
    heldBack: post.heldBack !== undefined,
    clip: post.clip !== undefined,
    creditMissing: isCreditMissing(post, edits),
    takeOver: post.making?.offline === true && !post.making.you,
    approvalProblem: edits.tiktok.problem,
    edit: changed || edits.tiktok.edits.length > 0 || edits.hasCaptions ? { problem: edits.problem } : null,
  })
}
