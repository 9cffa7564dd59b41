import { t } from '@vellora/records/core/words.ts'
import type { HelpSourceBlock } from '@vellora/records/help/help-source.ts'
import { createContext, type ReactNode, useContext } from 'react'
import { classNames } from '../kit/class-names.ts'
import { Icon } from '../kit/display/Icon.tsx'
import { answered } from '../kit/state/reader.ts'
import { useFrame, useOpenInFrame } from '../shared/frame/frame-context.ts'
import { useGuides } from './GuideProvider.tsx'
import { accessInScope } from './ScreenGuide.tsx'
import { type GoToWay, type ShowMe, useShowMeWhere } from './use-show-me-where.ts'
import './ShowMeWhere.css'

const ShowMeContext = createContext<ShowMe | undefined>(undefined)

/** Gives the links under the agent's answers their way through the frame. */
export function ShowMeProvider({
  beforeGo,
  children,
}: {
  readonly beforeGo?: () => void
  readonly children: ReactNode
}) {
  const frame = useFrame()
  const { autopilotOpen } = useGuides()
  const { scope, page, openScreen } = frame
  const { shownPipeline: pipeline } = useOpenInFrame()

  const go: GoToWay = async ({ orPipeline, ...way }) => {
    const list = orPipeline && page && (await answered(() => window.vellora.pipelines.list(page.id)))
    const found = list?.ok
      ? list.value.pipelines.find(({ state }) => orPipeline?.states.includes(state))
      : undefined
    if (found && orPipeline) {
      openScreen(way.screen, { pipelineId: found.id, tab: orPipeline.tab })
      return { ...way, guide: orPipeline.guide, target: orPipeline.target }
    }
    openScreen(way.screen, way.pipeline ? { pipelineId: way.pipeline.id, tab: way.pipeline.tab } : {})
    return true
  }

  const showMe = useShowMeWhere(
    { scope, access: accessInScope(frame), pipeline, autopilotOpen },
    go,
    beforeGo,
  )
  return <ShowMeContext value={showMe}>{children}</ShowMeContext>
}

/** The link under an answer that came from Help or a guide. */
export function ShowMeWhere({ block }: { readonly block: HelpSourceBlock }) {
  const showMe = useContext(ShowMeContext)
  const way = showMe?.way(block)
  if (!showMe || !way) return null
  const key = `${block.source}:${block.id}`
  const isOn = showMe.showing === key
  return (
    <>
      <button
        type="button"
        className={classNames('show-me', isOn && 'on')}
        aria-pressed={isOn}
        onClick={() => isOn || void showMe.show(key, way)}
      >
        <Icon name="eye" size={16} />
        <span className="show-me-words">
          <span aria-hidden={isOn}>{t('Show me where')}</span>
          <span aria-hidden={!isOn}>{t('Showing you now')}</span>
        </span>
        <span className="vl-small vl-muted vl-truncate" dir="auto">
          {way.place}
        </span>
        <Icon name="chevronRight" size={14} />
      </button>
      {showMe.missed === key && (
        <p className="vl-small vl-muted" role="status">
          {t('It is not on the screen right now.')}
        </p>
      )}
    </>
  )
}
