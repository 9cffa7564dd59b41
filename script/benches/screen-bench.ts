import type { Locator, Page } from 'playwright-core'
import type { Service } from '../../apps/online-service/src/base/service-context.ts'

/** What a file in `screens/` exports as `bench`. Vellora runs with the demo's data, signed in as noa. */
export type ScreenBench = {
  /** What `counts` counts: "Assets". */
  readonly things: string
  readonly counts: readonly [little: number, much: number]
  /** Adds that many to the demo's data, inside one transaction, before Vellora starts. */
  readonly fill: (service: Service, count: number, dataFolder: string) => void
  /** Goes to where the screen is not shown and one press away, and returns what is pressed. Runs before each round. */
  readonly approach: (page: Page) => Promise<Locator>
  /** A CSS selector that matches only once the screen shows its data. */
  readonly shown: string
  /** A CSS selector of the element that scrolls, if one does. */
  readonly scrolls?: string
}
