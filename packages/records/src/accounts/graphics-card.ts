import { clamp } from '../core/clamp.ts'
import { isPositive, isString, parsedJson, typedText } from '../core/parsed.ts'
import { by, orElse, type Read, readerOf } from '../core/shape.ts'

const GIGABYTE = 1024 ** 3
/** How far a card's memory may be from a whole number of gigabytes and still be sold as that. */
const SIZE_TOLERANCE = 0.03
const MEMORY_CLASS_MAX = 999

const PCI_ADAPTER = /^PCI\\/i
const PCI_VENDOR = /^PCI\\VEN_([0-9A-F]{4})/i
const VENDOR_OF_PCI_ID: ReadonlyMap<string | undefined, GraphicsVendor> = new Map([
  ['10de', 'nvidia'],
  ['1002', 'amd'],
  ['1022', 'amd'],
  ['8086', 'intel'],
])

export type GraphicsVendor = 'nvidia' | 'amd' | 'intel' | 'other'

/** A display adapter as the system lists it; the two memory sizes are in bytes. */
const readAdapter = readerOf({
  name: by(typedText),
  pnpDeviceId: isString,
  adapterRam: orElse(isPositive, null),
  memorySize: orElse(isPositive, null),
})
/** A display adapter as the system lists it; the two memory sizes are in bytes. */
export type GraphicsAdapter = Read<typeof readAdapter>

export type GraphicsCard = { readonly vendor: GraphicsVendor | 'none'; readonly memoryGb: number }

export const NO_GRAPHICS_CARD: GraphicsCard = { vendor: 'none', memoryGb: 0 }

/** Reads the system's list of adapters; it writes a single one without a list around it. */
export function readGraphicsAdapters(output: string): readonly GraphicsAdapter[] | null {
  const parsed = parsedJson(output)
  const adapters = Array.from(Array.isArray(parsed) ? parsed : [parsed], readAdapter)
  const known = adapters.filter(adapter => adapter !== undefined)
  return known.length === adapters.length ? known : null
}

/** The card that does the work: an NVIDIA one before others, then the one with the most memory. */
export function graphicsCardOf(adapters: readonly GraphicsAdapter[]): GraphicsCard | null {
  if (adapters.length === 0) return null
  return adapters
    .filter(adapter => PCI_ADAPTER.test(adapter.pnpDeviceId.trim()))
    .map(adapter => ({ vendor: vendorOf(adapter), memoryGb: wholeGb(memoryOf(adapter)) }))
    .reduce<GraphicsCard>((best, card) => (isBetter(card, best) ? card : best), NO_GRAPHICS_CARD)
}

/** A card as the online service keeps it: "nvidia:8". */
export function graphicsCardClass({ vendor, memoryGb }: GraphicsCard): string {
  if (vendor === 'none') return 'none'
  return `${vendor}:${clamp(Math.floor(memoryGb), 0, MEMORY_CLASS_MAX)}`
}

/** Whether the card runs an Add-on. One that needs a card without saying how large runs on none. */
export function cardRunsEntry(
  card: GraphicsCard | null,
  entry: { readonly need?: string; readonly vramGb?: number },
): boolean {
  if (entry.need !== 'card') return true
  return card?.vendor === 'nvidia' && entry.vramGb !== undefined && card.memoryGb >= entry.vramGb
}

function vendorOf({ pnpDeviceId }: GraphicsAdapter): GraphicsVendor {
  const id = PCI_VENDOR.exec(pnpDeviceId.trim())?.[1]?.toLowerCase()
  return VENDOR_OF_PCI_ID.get(id) ?? 'other'
}

function memoryOf({ memorySize, adapterRam }: GraphicsAdapter): number {
  return memorySize ?? adapterRam ?? 0
}

function wholeGb(bytes: number): number {
  const size = bytes / GIGABYTE
  const nearest = Math.round(size)
  const isNearly = nearest > 0 && Math.abs(size - nearest) <= nearest * SIZE_TOLERANCE
  return isNearly ? nearest : Math.floor(size)
}

function isBetter(card: GraphicsCard, best: GraphicsCard): boolean {
  if (best.vendor === 'none') return true
  const isNvidia = card.vendor === 'nvidia'
  return isNvidia === (best.vendor === 'nvidia') ? card.memoryGb > best.memoryGb : isNvidia
}
