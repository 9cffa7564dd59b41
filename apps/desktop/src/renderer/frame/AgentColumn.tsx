import { useEffect, useEffectEvent, useState } from 'react'
import { AgentToggle } from '../agent/AgentToggle.tsx'
import { useChatInUse } from '../agent/use-chat-state.ts'
import { ShowMeProvider } from '../guides/ShowMeWhere.tsx'
import { useHomeTip } from '../home/use-home-tip.ts'
import { Layer } from '../kit/layers/Layer.tsx'
import { Presence } from '../kit/motion/Presence.tsx'
import { tipCardWords } from '../logic/home-tips.ts'
import { useFrame, useOpenInFrame } from '../shared/frame/frame-context.ts'

/** Where Frame.css lays the panel over the screen. */
const OVER_THE_SCREEN = '(width < 1100px)'

/**
 * While a tip waits, the button shows a dot and opens the panel on it. A tip starts a new chat, so it is left to
 * Home while a chat is in use.
 */
export function AgentButton() {
  const { page, pages, openChatOn, closeChat } = useFrame()
  const { chat } = useOpenInFrame()
  const { tip: waiting } = useHomeTip(page ? [page] : pages.phase === 'ready' ? pages.value : [])
  const tip = useChatInUse() ? null : waiting

  return (
    <AgentToggle
      open={chat !== undefined}
      tip={tip && !chat ? tipCardWords(tip).dot : undefined}
      onPress={chat ? closeChat : () => openChatOn(tip ? { kind: 'tip', tip } : undefined)}
    />
  )
}

export function AgentColumn() {
  const { closeChat, openScreen } = useFrame()
  const { chat } = useOpenInFrame()
  // Loaded once the frame stands. Through Suspense, React would hold the first opening back for 300 ms.
  const [panel, setPanel] = useState<typeof import('../agent/AgentScreen.tsx')>()
  useEffect(() => void import('../agent/AgentScreen.tsx').then(setPanel), [])

  const open = useEffectEvent(openScreen)
  useEffect(() => window.vellora.agentChat.onOpenScreen(({ screen, pageId }) => open(screen, { pageId })), [])

  // The panel makes way for whatever takes the focus underneath it.
  const yieldTo = useEffectEvent(({ target }: FocusEvent) => {
    const panel = document.querySelector('.frame-agent')
    if (panel && target instanceof Element && isUnder(target, panel)) closeChat()
  })
  useEffect(() => {
    if (!chat) return
    const onFocus = (event: FocusEvent) => yieldTo(event)
    document.addEventListener('focusin', onFocus)
    return () => document.removeEventListener('focusin', onFocus)
  }, [chat])

  return (
    <ShowMeProvider beforeGo={() => matchMedia(OVER_THE_SCREEN).matches && closeChat()}>
      {panel && <panel.UnsentMessage />}
      <Presence>
        {chat && panel && (
          <Layer kind="dock">
            <div className="frame-agent">
              <panel.AgentScreen />
            </div>
          </Layer>
        )}
      </Presence>
    </ShowMeProvider>
  )
}

function isUnder(element: Element, panel: Element): boolean {
  if (!matchMedia(OVER_THE_SCREEN).matches || !element.closest('.frame-main')) return false
  const [box, cover] = [element.getBoundingClientRect(), panel.getBoundingClientRect()]
  return box.left >= cover.left && box.right <= cover.right
}
