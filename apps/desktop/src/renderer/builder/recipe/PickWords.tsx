import { useRef } from 'react'
import { classNames } from '../../kit/class-names.ts'
import { useSizeAnimation } from '../../kit/motion/use-size-animation.ts'
import { useReplaced } from './use-replaced.ts'

/** How a Part is made, in words that turn over when they change. */
export function PickWords({ words }: { readonly words: string }) {
  const element = useRef<HTMLSpanElement>(null)
  const { leaving, changes, drop } = useReplaced(words, words)
  useSizeAnimation(element, 'width', changes)

  return (
    <span ref={element} className={classNames('ch-pick-words', changes > 0 && 'is-turned')}>
      {leaving && (
        <span key={`leaving ${changes}`} className="is-leaving" aria-hidden="true" onAnimationEnd={drop}>
          {leaving}
        </span>
      )}
      <span key={changes}>{words}</span>
    </span>
  )
}
