import { TOOL_ACCOUNT_NAMES, type ToolAccount } from '@vellora/records/accounts/tool-accounts.ts'
import type { AddonLogo as Logo } from '@vellora/records/addons/addon-logo.ts'
import { t } from '@vellora/records/core/words.ts'
import type { CostTool } from '@vellora/records/costs/cost-tools.ts'
import { darkenUntilReadable } from '../../logic/pipelines/colours.ts'
import { knownAddon } from '../../logic/pipelines/known-addons.ts'
import { OutsideLink } from '../OutsideLink.tsx'
import './AddonLogo.css'

export type LogoSize = 'sm' | 'md' | 'lg'

type AddonLogoProps = {
  /** Of an entry, whose letters and colour stay the same in every language. */
  readonly id?: string
  readonly logo: Logo | undefined
  readonly name: string
  readonly size?: LogoSize
  readonly linked?: boolean
}

/** A mark is its owner's: its picture goes into this folder only once its terms allow it. */
const PICTURES = import.meta.glob<string>('./addon-logos/*', {
  eager: true,
  import: 'default',
  query: '?url',
})

/** ElevenLabs' mark is two bars, which the style sheet draws. */
const GLYPH_FILE = 'elevenlabs.svg'

/** The letters' size as a share of the tile, for 1 to 5 letters. */
const LETTER_SHARES = [0.5, 0.42, 0.33, 0.27, 0.22]
const DEFAULT_COLOURS = ['#495057', '#1864ab', '#5f3dc4', '#087f5b', '#a61e4d', '#d9480f', '#0b7285'] as const

export function AddonLogo({ id = '', logo, name, size = 'md', linked = true }: AddonLogoProps) {
  const tile = <Tile logo={logo} name={knownAddon(id)?.name ?? name} size={size} />
  if (!linked || !logo?.href) return tile
  return (
    <OutsideLink href={logo.href}>
      {tile}
      <span className="vl-unseen">{t("{name}'s website", { name })}</span>
    </OutsideLink>
  )
}

export function ToolAccountLogo({
  tool,
  size = 'lg',
}: {
  readonly tool: ToolAccount
  readonly size?: LogoSize
}) {
  return (
    <AddonLogo logo={knownAddon(tool)?.logo} name={TOOL_ACCOUNT_NAMES[tool]} size={size} linked={false} />
  )
}

export function CostToolLogo({ tool }: { readonly tool: CostTool }) {
  return <ToolAccountLogo tool={tool} size="sm" />
}

function Tile({ logo, name, size }: Required<Pick<AddonLogoProps, 'logo' | 'name' | 'size'>>) {
  if (logo?.kind === 'file' && logo.file === GLYPH_FILE)
    return <span className="addon-logo is-glyph" data-size={size} aria-hidden="true" />
  const picture = logo?.kind === 'file' && PICTURES[`./addon-logos/${logo.file}`]
  if (picture) {
    return (
      <span
        className="addon-logo"
        data-size={size}
        style={{ background: logo.background }}
        aria-hidden="true"
      >
        <img src={picture} alt="" data-fit={logo.fit} />
      </span>
    )
  }
  const letters = logo?.kind === 'letters' ? logo.letters : lettersOf(name)
  const share = LETTER_SHARES[Math.min([...letters].length, LETTER_SHARES.length) - 1] ?? 0.4
  const style = { background: darkenUntilReadable(colourOf(logo, name)), '--letter-share': share }
  return (
    <span className="addon-logo" data-size={size} data-letters={letters} style={style} aria-hidden="true" />
  )
}

function lettersOf(name: string): string {
  return (
    name
      .match(/[\p{L}\p{N}]/gu)
      ?.slice(0, 2)
      .join('') ?? ''
  )
}

/** White is no mark's own colour, only the plate under its picture. */
function colourOf(logo: Logo | undefined, name: string): string {
  if (logo?.kind === 'letters') return logo.colour
  if (logo?.fit === 'fill') return logo.background
  const sum = [...name].reduce((total, letter) => total + letter.charCodeAt(0), 0)
  return DEFAULT_COLOURS[sum % DEFAULT_COLOURS.length] ?? DEFAULT_COLOURS[0]
}
