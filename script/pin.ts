import { readFile, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { parseArgs } from 'node:util'
import { DAY_ONE_ADDONS } from '@vellora/records/addons/catalogue/addon-catalogue-seed.ts'
import * as wheels from '@vellora/records/addons/catalogue/addon-wheels.ts'
import { entryAddress, wheelAddress } from '@vellora/records/addons/catalogue/pin-addresses.ts'
import { COMFYUI_KIT } from '../apps/desktop/src/addons/comfyui-base.ts'
import { PRIVATE_PYTHON } from '../apps/desktop/src/addons/private-python.ts'
import { messageOf } from '../apps/desktop/src/base/error-message.ts'
import { FLUENT_ICONS_KIT, KOKORO_KIT, POLY_HAVEN_MODEL_KITS } from '../apps/desktop/src/first-use/kits.ts'
import { FOOTAGE_SEER_KIT, SONG_HEARER_KIT } from '../apps/desktop/src/first-use/script-kits.ts'
import { INSTALLER_TOOLS } from '../apps/desktop/src/programs/installer-tool-pins.ts'
import { createPinFinder, findEntryPins, type Wanted } from './pins.ts'

type Download = Omit<Wanted, 'url'> & { readonly url: string | null; readonly sha256: string | null }
type Group = { readonly id: string; readonly files: readonly Download[] }

const PINS_FILE = fileURLToPath(
  new URL('../packages/records/src/addons/catalogue/looked-up-pins.json', import.meta.url),
)

const WHEELS = {
  chatterbox: wheels.CHATTERBOX_WHEELS,
  earshot: wheels.EARSHOT_WHEELS,
  blender: wheels.BLENDER_WHEELS,
  manimgx: wheels.MANIMGX_WHEELS,
  'lyric-timing': wheels.LYRIC_TIMING_WHEELS,
}

const GROUPS: readonly Group[] = [
  KOKORO_KIT,
  FLUENT_ICONS_KIT,
  ...POLY_HAVEN_MODEL_KITS.values(),
  SONG_HEARER_KIT,
  FOOTAGE_SEER_KIT,
  PRIVATE_PYTHON.kit,
  COMFYUI_KIT,
  { id: 'installer-tools', files: INSTALLER_TOOLS.map(({ download }) => download) },
  ...Object.entries(WHEELS).map(([addon, table]) => ({
    id: `${addon}-packages`,
    files: table.map(({ name, version, sha256 }) => ({
      url: wheelAddress(name, version),
      sha256: sha256[0] ?? null,
      isWheel: true,
    })),
  })),
  ...DAY_ONE_ADDONS.flatMap(({ id, download }) =>
    download?.when === 'install' ? [{ id, files: download.files.filter(({ path }) => path) }] : [],
  ),
]

const { values, positionals: words } = parseArgs({
  allowPositionals: true,
  options: { list: { type: 'boolean' } },
})
const findPin = createPinFinder(fetch)
const pins: Record<string, unknown> = JSON.parse(await readFile(PINS_FILE, 'utf8'))

for (const { id, files } of GROUPS) {
  const unpinned = files.filter(({ sha256 }) => !sha256)
  if (unpinned.length === 0 || !isAskedFor(id)) continue
  const lost = unpinned.filter(({ url }) => !url).length
  console.log(
    `${id}: ${unpinned.length} without a fingerprint${lost > 0 ? `, ${lost} of them without an address` : ''}`,
  )
  for (const { url, ...file } of values.list ? [] : unpinned)
    if (url && !pins[url]) await pinOne({ ...file, url })
}

for (const { id, download, files } of INSTALLER_TOOLS) {
  const unpinned = files.flatMap(({ from, bytes, sha256 }) => (from && !sha256 ? [{ from, bytes }] : []))
  if (unpinned.length === 0 || !isAskedFor(id)) continue
  console.log(`${id}: ${unpinned.length} files inside its zip without a fingerprint`)
  if (!values.list) await pinEntries(download, unpinned)
}

function isAskedFor(id: string): boolean {
  return words.length === 0 || words.some(word => id.includes(word))
}

async function pinEntries(
  zip: { readonly url: string; readonly sha256: string },
  entries: readonly { readonly from: string; readonly bytes: number }[],
): Promise<void> {
  try {
    const found = await findEntryPins(fetch, zip, entries)
    for (const [index, { from }] of entries.entries()) pins[entryAddress(zip.url, from)] = found[index]
    await save()
  } catch (error) {
    console.error(`  The files of ${zip.url} stay unpinned: ${messageOf(error)}`)
    process.exitCode = 1
  }
}

async function save(): Promise<void> {
  await writeFile(PINS_FILE, `${JSON.stringify(pins, null, 2)}\n`)
}

/** Written after each file, so that a run that is cut short goes on from there. */
async function pinOne(wanted: Wanted): Promise<void> {
  try {
    pins[wanted.url] = await findPin(wanted)
    await save()
  } catch (error) {
    console.error(`  ${wanted.url} stays unpinned: ${messageOf(error)}`)
    process.exitCode = 1
  }
}
