import type { Repair, RepairStill } from '@vellora/records/checks/fixes/repairs.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { faultOf } from '@vellora/records/lessons/fault-key.ts'
import type { Lesson } from '@vellora/records/lessons/lessons.ts'
import { lessonOfFault } from '@vellora/records/lessons/live-fix-lessons.ts'
import { useState } from 'react'
import { Chip } from '../../kit/controls/Chip.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import { fixDoneWords } from '../../logic/posts/post-redo.ts'
import { trialMadeAddress } from '../../shared/posts/media-addresses.ts'
import { Fold } from './Fold.tsx'

type FixesProps = {
  readonly repairs: readonly Repair[]
  readonly lessons: readonly Lesson[]
  readonly postId: string
  /** The stills lie in the Post's folder on its Maker's computer. */
  readonly madeHere: boolean
}

export function FixCard(fixes: FixesProps) {
  const title = countWords(fixes.repairs.length)
  return (
    <section className="ps-stack vl-well" tabIndex={-1} data-fixes="" aria-label={title}>
      <div className="ps-check">
        <Icon name="wrench" />
        <div>
          <b>{title}</b>
          <p className="vl-small vl-muted">{t('The Checks found them before anyone saw the Post.')}</p>
        </div>
      </div>
      <RepairList {...fixes} />
    </section>
  )
}

export function FoldedFixCard({ fixesAsked, ...fixes }: FixesProps & { readonly fixesAsked: number }) {
  return (
    <Fold key={fixesAsked} icon="wrench" title={countWords(fixes.repairs.length)} startsOpen={fixesAsked > 0}>
      <RepairList {...fixes} />
    </Fold>
  )
}

function RepairList({ repairs, ...rest }: FixesProps) {
  return (
    <ol className="ps-list vl-rows">
      {repairs.map((repair, index) => (
        <RepairRow
          key={`${repair.round} ${repair.finding.problem} ${repair.finding.where}`}
          {...rest}
          repair={repair}
          number={index + 1}
        />
      ))}
    </ol>
  )
}

function RepairRow({
  repair,
  number,
  lessons,
  postId,
  madeHere,
}: Omit<FixesProps, 'repairs'> & { readonly repair: Repair; readonly number: number }) {
  const [isOpen, setOpen] = useState(false)
  const { wrong, did, cost } = fixDoneWords(repair)
  const words = (
    <>
      <span className="vl-small vl-muted vl-tabular">{number}</span>
      <span className="ps-repair-words ps-grows">
        <b>{wrong}</b> <span className="vl-small vl-muted">{did}</span>
      </span>
      {lessonOfFault(lessons, faultOf(repair)) && <Chip icon="check">{t('Kept for next time')}</Chip>}
      <span className="ps-channel-state vl-small" data-tone={'free' in repair.cost ? 'neutral' : 'cost'}>
        {cost}
      </span>
    </>
  )
  if (!repair.stills?.length)
    return (
      <li>
        <div className="ps-repair">{words}</div>
      </li>
    )
  return (
    <li>
      <button
        type="button"
        className="ps-row-button ps-repair"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        {words}
        <Icon name={isOpen ? 'chevronUp' : 'chevronDown'} />
      </button>
      {isOpen && <Stills stills={repair.stills} postId={postId} madeHere={madeHere} />}
    </li>
  )
}

function Stills({
  stills,
  postId,
  madeHere,
}: Pick<FixesProps, 'postId' | 'madeHere'> & { readonly stills: readonly RepairStill[] }) {
  // The Maker may have made it on another computer of theirs, which only shows when a still is loaded.
  const [place, setPlace] = useState<'asking' | 'here' | 'elsewhere'>(madeHere ? 'asking' : 'elsewhere')
  if (place === 'elsewhere')
    return (
      <p className="ps-stills vl-small vl-muted">
        {t('Its pictures are on the computer that made the Post.')}
      </p>
    )
  const still = (path: string, kind: 'was' | 'now', caption: string) => (
    <figure data-still={kind}>
      <img
        src={trialMadeAddress(postId, path)}
        alt=""
        draggable={false}
        onLoad={() => setPlace('here')}
        onError={() => setPlace('elsewhere')}
      />
      <figcaption className="vl-small vl-muted">{caption}</figcaption>
    </figure>
  )
  return stills.map(({ before, after }) => (
    <div key={before} className="ps-stills ps-line" aria-busy={place === 'asking'}>
      {still(before, 'was', t('Before'))}
      <Icon name="arrowRight" />
      {still(after, 'now', t('After'))}
    </div>
  ))
}

function countWords(count: number): string {
  return tn(count, 'Vellora already fixed one thing', 'Vellora already fixed {count} things')
}
