import { t } from '@vellora/records/core/words.ts'
import type {
  PostSheetButton,
  PostSheetButtonId,
  PostSheetFoot,
} from '@vellora/records/post-sheet/post-sheet-buttons.ts'
import { channelsToReconnect } from '@vellora/records/posts/post-channels.ts'
import { useRef, useState } from 'react'
import { guideTarget } from '../guides/guide-targets.ts'
import { Button } from '../kit/controls/Button.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { PopupMenuHolder } from '../kit/layers/PopupMenu.tsx'
import { useFrame } from '../shared/frame/frame-context.ts'
import { reconnectChannels } from './actions/reconnect-channels.ts'
import { approveWithSaves } from './approve-with-saves.ts'
import type { SheetParts } from './sheet-actions.ts'

type MoreMenuItem = PostSheetButton & { readonly run: (button?: Element) => unknown }

const GHOSTS: readonly PostSheetButtonId[] = ['delete', 'start_from_scratch', 'discard']
const APPROVALS: readonly PostSheetButtonId[] = ['approve', 'save_approve']

type FootProps = SheetParts & { readonly foot: PostSheetFoot; readonly onShowLatest: () => void }

export function PostSheetFootRow({ foot: { buttons, note }, onShowLatest, ...parts }: FootProps) {
  const { sheet, actions } = parts
  const presses = { ...useFootPresses(parts), show_latest: onShowLatest }
  const items = buttons.flatMap(button => {
    const run = presses[button.id]
    return run ? { ...button, run } : []
  })
  if (items.length === 0 && !note) return null
  // What is open above the foot then has the primary button.
  const isAsking = actions.redo.boxOpen || actions.redo.scratchOpen || sheet.choices.unsent !== undefined
  const busy = sheet.busy || actions.postNow.posting || actions.publishNow.publishing

  return (
    <div
      className="vl-sheet-foot ps-foot"
      data-guide-bar=""
      {...(items.some(({ id }) => APPROVALS.includes(id)) && guideTarget('post-sheet.approve'))}
    >
      {items
        .filter(({ more }) => !more)
        .map(({ id, label, primary, icon, disabled, title, run }) => (
          <Button
            key={id}
            variant={primary && !isAsking ? 'primary' : GHOSTS.includes(id) ? 'ghost' : 'secondary'}
            destructive={id === 'delete'}
            icon={icon ?? undefined}
            title={title}
            disabled={disabled || busy}
            tookPlace
            onClick={event => run(event.currentTarget)}
          >
            {label}
          </Button>
        ))}
      <MoreMenuButton items={items.filter(({ more }) => more)} disabled={busy} />
      {note && (
        <span className="vl-sheet-note vl-small vl-muted" style={{ '--letters': note.length }}>
          {note}
        </span>
      )}
    </div>
  )
}

function useFootPresses({
  sheet,
  edits,
  actions,
}: SheetParts): Partial<Record<PostSheetButtonId, MoreMenuItem['run']>> {
  const { post } = sheet
  const { pageId, pipelineId } = post
  const { approve, postNow, pullBack, redo, remake, retries, setDialog } = actions
  const { openScreen } = useFrame()
  const leaveFor = (section: 'addons' | 'pipelines', tab?: string) => () =>
    openScreen(section, { pageId, pipelineId, tab, tool: post.pause?.tool })

  function schedule(): void {
    approve.forgetRefusal()
    setDialog('schedule')
  }

  async function reconnect(): Promise<void> {
    const channels = channelsToReconnect([...post.channels, ...(post.stories ?? [])])
    const answer = await sheet.run({
      call: async () => ({
        ok: true,
        value: await reconnectChannels(window.vellora.firstRun.connectChannel, pageId, channels),
      }),
    })
    if (answer?.ok) sheet.showToast(answer.value)
  }

  return {
    approve: button => approveWithSaves(edits, approve, { button }),
    save_approve: button => approveWithSaves(edits, approve, { button }),
    save: () => edits.save(),
    discard: edits.discard,
    approve_post_now: () => postNow.ask('approve'),
    post_now: () => postNow.ask('post'),
    schedule,
    save_schedule: schedule,
    redo: redo.open,
    start_from_scratch: redo.openScratch,
    redo_ok: redo.makeIt,
    delete: () => pullBack.ask('delete'),
    pull_back: () => pullBack.ask('pull_back'),
    pick_up: post.manual ? actions.byHand.press : () => setDialog('pick_up'),
    continue_making: actions.byHand.press,
    take_over: () => setDialog('pick_up'),
    remake_here: remake.takeOver,
    remake_stop: remake.ask,
    cost_review: () => actions.cost.open(post.costWait),
    let_go: actions.letGo.press,
    make_new: actions.makeNew.start,
    publish_now: actions.publishNow.press,
    retry: () => retries.press('channels'),
    retry_making: () => retries.press('credits'),
    retry_step: () => retries.press('step'),
    order_again: () => retries.press('order_again'),
    reconnect,
    sign_in: leaveFor('addons'),
    raise_cap: leaveFor('pipelines', 'settings'),
    change_recipe: leaveFor('pipelines', 'recipe'),
  }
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
