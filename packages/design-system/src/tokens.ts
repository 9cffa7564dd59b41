import document from '../../../design/system/tokens.json' with { type: 'json' }

/** What a token is worth in each theme. */
export type ThemedValue = { readonly light: string; readonly dark: string }

export type TypeStyle = {
  readonly family: string
  readonly fontSize: string
  readonly lineHeight: string
  readonly fontWeight: number
  readonly letterSpacing?: string
}

type Named<Value> = Readonly<Record<string, Value>>

/** The window's colours, sizes, type, times and motion, by the tokens' names. */
export const tokens = {
  color: byName<ThemedValue>(document.color.tokens),
  shadow: byName<ThemedValue>(document.shadow.tokens),
  spacing: byName(document.spacing.tokens),
  radius: byName(document.radius.tokens),
  duration: byName(document.duration.tokens),
  easing: byName(document.easing.tokens),
  motion: byName(document.motion.tokens),
  type: { families: document.type.families as Named<string>, scale: typeScale() },
} as const

function byName<Value = string>(list: readonly { name: string; value: Value }[]): Named<Value> {
  return Object.fromEntries(list.map(({ name, value }) => [name, value]))
}

function typeScale(): Named<TypeStyle> {
  const styles = document.type.groups.flatMap(({ family, styles }) =>
    styles.map(({ name, sample: _sample, usage: _usage, ...style }) => [name, { family, ...style }] as const),
  )
  return Object.fromEntries(styles)
}
