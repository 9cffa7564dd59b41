import type { ComponentProps } from 'react'
import { ProgressBar } from '../kit/display/Progress.tsx'
import type { TryDot } from '../logic/agent/build-wait.ts'

type BuildBarsProps = ComponentProps<'div'> & { readonly bars: readonly TryDot[] }

/** One bar for each try or take, over the words that say the same. */
export function BuildBars({ bars, children, ...rest }: BuildBarsProps) {
  return (
    <div className="build-group" {...rest}>
      <div className="build-bars" aria-hidden="true">
        {bars.map(({ state, fill }, place) => (
          <ProgressBar key={place} percent={fill * 100} data-state={state} />
        ))}
      </div>
      <p className="build-row">{children}</p>
    </div>
  )
}
