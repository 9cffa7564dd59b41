import { t } from '../core/words.ts'
import { costLines } from '../making/remake-place.ts'
import { isMakerAway, type PostMaker, TAKE_OVER_BUTTON } from '../making/take-over.ts'
import { comesBackLine } from '../posts/post-slot.ts'
import type { FootFacts } from './foot-facts.ts'
import { footButton, type PostSheetFoot, primaryButton } from './post-sheet-buttons.ts'

/** Whoever waits for a remake can keep the Version that there is, or make it here when its computer is off. */
export function remakeFoot(foot: PostSheetFoot, making: PostMaker, facts: FootFacts): PostSheetFoot {
  const stop = footButton('remake_stop', t('Stop the new version'))
  const isAway = isMakerAway(making) && facts.state !== 'failed'
  if (!isAway) {
    const comes = facts.state === 'changes_requested' && comesBackLine(facts.approvable, 'made', facts.format)
    return { buttons: [...foot.buttons, stop], note: foot.note ?? (comes || null) }
  }
  const isHere = facts.remadeAt === 'here' || facts.remadeAt === 'here_anew'
  if (!isHere) return { buttons: [stop], note: missesLine(facts) }
  const costs = facts.redo ? costLines([], facts.redoPrice) : []
  const note =
    making.you || costs.length > 0
      ? t('Take it over to have the new version made on this computer.')
      : t('Take it over to have the new version made on this computer, with your accounts.')
  const takeOver = primaryButton('remake_here', t(TAKE_OVER_BUTTON), { icon: 'userPlus' })
  return { buttons: [takeOver, stop], note: [note, ...costs, missesLine(facts)].filter(Boolean).join(' ') }
}

/** The note on a Post that is not made now, as the computer that has it is off, and that nobody may take over yet. */
export function awayNote({ autopilot, making, slotLabel, goesOut }: FootFacts): string {
  const label = goesOut?.label ?? slotLabel
  if (label === null) return t('It is made once that computer is on.')
  return autopilot || making?.you
    ? t('It is made once that computer is on. Expires {label} if it stays off.', { label })
    : t('You can take it over 24 hours before it goes out. Expires {label} if nobody does.', { label })
}

/** What the Post's time has to do with it. */
function missesLine({ goesOut }: FootFacts): string | null {
  if (!goesOut) return null
  return goesOut.come
    ? t('Its time has passed: it goes out once it is made and approved.')
    : t('It misses its time, {label}, if it is not made and approved by then.', { label: goesOut.label })
}
