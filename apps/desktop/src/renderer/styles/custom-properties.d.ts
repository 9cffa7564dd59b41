/*
 * Lets style objects hold CSS custom properties, such as `--gap`; the import makes this add to
 * React's types.
 */
import 'react'

declare module 'react' {
  interface CSSProperties {
    [property: `--${string}`]: string | number | undefined
  }
}
