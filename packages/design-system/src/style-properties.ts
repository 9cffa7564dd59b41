import { tokens } from './tokens.ts'

/** The tokens as a style sheet: custom properties of the root, with the dark values where the dark theme shows. */
export function styleProperties(): string {
  const light = rule(':root', [...themed('light'), ...unthemed(), 'color-scheme: light'])
  const dark = [...themed('dark'), 'color-scheme: dark']
  const systemDark = rule(":root:not([data-theme='light'])", dark).replace(/^(?=.)/gm, '  ')
  return [
    light,
    rule(":root[data-theme='dark']", dark),
    `@media (prefers-color-scheme: dark) {\n${systemDark}}\n`,
  ].join('\n')
}

function themed(theme: 'light' | 'dark'): string[] {
  return [...Object.entries(tokens.color), ...Object.entries(tokens.shadow)].map(
    ([name, value]) => `--${name}: ${value[theme]}`,
  )
}

function unthemed(): string[] {
  const { spacing, radius, type, duration, easing, motion } = tokens
  return [
    ...plain({ ...spacing, ...radius }),
    ...Object.entries(type.families).map(([name, stack]) => `--font-${name}: ${stack}`),
    ...Object.entries(type.scale).flatMap(([name, style]) => [
      `--type-${name}-size: ${style.fontSize}`,
      `--type-${name}-line-height: ${style.lineHeight}`,
      `--type-${name}-weight: ${style.fontWeight}`,
      ...(style.letterSpacing ? [`--type-${name}-letter-spacing: ${style.letterSpacing}`] : []),
    ]),
    ...plain({ ...duration, ...easing, ...motion }),
  ]
}

function plain(values: Readonly<Record<string, string>>): string[] {
  return Object.entries(values).map(([name, value]) => `--${name}: ${value}`)
}

function rule(selector: string, declarations: readonly string[]): string {
  return `${selector} {\n${declarations.map(declaration => `  ${declaration};\n`).join('')}}\n`
}
