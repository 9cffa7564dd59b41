import { ACCESS_ORDER, type MemberAccess } from '@vellora/records/people/page.ts'
import { SECTIONS, type Section } from '../logic/sections.ts'
import { type Frame, useFrame } from '../shared/frame/frame-context.ts'
import { useGuideLayer } from './GuideProvider.tsx'
import { guideOfScreen } from './help-ways.ts'

/** The layer of the frame's current screen. It stands before the screen, so that what the screen lays over itself is in front. */
export function ScreenGuide() {
  const frame = useFrame()
  const { needsPage }: Section = SECTIONS[frame.section]
  useGuideLayer(needsPage && !frame.page ? undefined : guideOfScreen(frame.section), accessInScope(frame))
  return null
}

/** Under All Pages, the most that the person may do on any of them. */
export function accessInScope({ page, pages }: Frame): MemberAccess | undefined {
  if (page || pages.phase !== 'ready') return page?.access
  return ACCESS_ORDER.findLast(access => pages.value.some(other => other.access === access))
}
