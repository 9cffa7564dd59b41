import { ADDON_BASES, type AddonBase, isAddonBase } from '@vellora/records/addons/addon-download.ts'
import type { InstalledAddon } from '@vellora/records/addons/install-standings.ts'
import type { BaseSpec } from './install-plan.ts'
import type { PrivatePython } from './private-python.ts'

/** The private Python or a base: it comes with the first Add-on that needs it. */
export type SharedPiece = BaseSpec & { readonly id: 'python' | AddonBase; readonly name: string }

export type PieceNeeds = Pick<InstalledAddon, 'python' | 'base'>

export type AddonBases = Readonly<Partial<Record<AddonBase, BaseSpec>>>

export function sharedPieces(root: string, python: PrivatePython, bases: AddonBases): readonly SharedPiece[] {
  return [
    { id: 'python', name: "Vellora's Python", root, kit: python.kit, removeWhenUnused: true },
    ...Object.entries(bases).flatMap(([id, base]) =>
      isAddonBase(id) ? [{ ...base, id, name: ADDON_BASES[id].name }] : [],
    ),
  ]
}

export function needsPiece({ python, base }: PieceNeeds, { id }: SharedPiece): boolean {
  return id === 'python' ? python : id === base
}
