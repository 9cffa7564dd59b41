import { basename, dirname, join } from 'node:path'
import { isAddonBase } from '@vellora/records/addons/addon-download.ts'
import { isAddonId } from '@vellora/records/addons/addon-entry.ts'
import type { InstalledAddon } from '@vellora/records/addons/install-standings.ts'
import { fieldsOf, isString } from '@vellora/records/core/parsed.ts'
import { hasCode } from '../base/error-code.ts'
import { messageOf } from '../base/error-message.ts'
import { isFileOnDisk } from '../files/is-file.ts'
import type { JsonFile } from '../files/json-file.ts'
import { moveOver, remove } from '../files/move-and-remove.ts'
import { READY_NOTE } from '../first-use/kit-records.ts'
import { addonFolderOf } from './install-plan.ts'

/** The file that lists the installed Add-ons. */
export type AddonRegistry = {
  readonly version: 1
  readonly addons: readonly InstalledAddon[]
  /** Folders under the root that are still to be deleted. */
  readonly leftovers?: readonly string[]
}

export type RegistryDeps = {
  readonly root: string
  readonly store: JsonFile
  readonly log: (line: string) => void
  /** Called after every write, also a failed one. */
  readonly onWritten: () => void
}

export type InstallRegistry = ReturnType<typeof createInstallRegistry>

/** The shape of an Add-on folder's name, so that a damaged registry can name nothing outside the root. */
const LEFTOVER = /^[a-z0-9][a-z0-9-]{0,39}-[A-Za-z0-9][A-Za-z0-9._-]{0,39}$/

/** The installed Add-ons, and the folders that earlier ones left. Its changes must not overlap. */
export function createInstallRegistry({ root, store, log, onWritten }: RegistryDeps) {
  let records: readonly InstalledAddon[] = []
  let leftovers: readonly string[] = []

  /** Returns false when the file is there but could not be read; nothing may be written over it then. */
  async function load(): Promise<boolean> {
    let stored: unknown
    try {
      stored = await store.read()
    } catch (error) {
      log(`The list of installed Add-ons could not be read: ${messageOf(error)}`)
      return false
    }
    const listed = parseRegistry(stored)
    const noted = parseLeftovers(stored)
    const areThere = await Promise.all(listed.map(hasFiles))
    records = listed.filter((_, index) => areThere[index])
    leftovers = await dropLeftovers(noted)
    if (records.length !== listed.length || leftovers.length !== noted.length) await keepRecords()
    return true
  }

  async function hasFiles(addon: InstalledAddon): Promise<boolean> {
    if (await isFileOnDisk(join(addonFolderOf(root, addon), READY_NOTE))) return true
    log(`${addon.id} is listed as installed but its files are not on this Computer, so it is not installed.`)
    return false
  }

  async function dropLeftovers(names: readonly string[]): Promise<readonly string[]> {
    const inUse = records.map(addon => basename(addonFolderOf(root, addon)))
    const left: string[] = []
    for (const name of names) if (!inUse.includes(name) && !(await deleteLeftover(name))) left.push(name)
    return left
  }

  async function deleteLeftover(name: string): Promise<boolean> {
    try {
      await remove(join(root, name))
      return true
    } catch (error) {
      log(`The old files in ${name} could not be deleted yet: ${messageOf(error)}`)
      return false
    }
  }

  async function keepRecords(): Promise<void> {
    const registry: AddonRegistry = {
      version: 1,
      addons: records,
      ...(leftovers.length > 0 && { leftovers }),
    }
    await store
      .write(registry)
      .catch(error => log(`The list of installed Add-ons could not be kept: ${messageOf(error)}`))
    onWritten()
  }

  async function noteLeftover(name: string): Promise<void> {
    leftovers = [...new Set([...leftovers, name])]
    await keepRecords()
  }

  async function forgetLeftover(name: string): Promise<void> {
    leftovers = leftovers.filter(other => other !== name)
    await keepRecords()
  }

  return {
    load,
    noteLeftover,
    records: () => records,
    find: (id: string) => records.find(addon => addon.id === id),

    async put(record: InstalledAddon): Promise<void> {
      const index = records.findIndex(({ id }) => id === record.id)
      records = index < 0 ? [...records, record] : records.with(index, record)
      await keepRecords()
    },

    async drop(id: string): Promise<void> {
      records = records.filter(addon => addon.id !== id)
      await keepRecords()
    },

    /**
     * Deletes a folder under the root, all of it or nothing: it is first renamed, which fails while a program runs in
     * it, and what a crash or a locked file leaves under the new name goes at the next start.
     */
    async discard(id: string, folder: string): Promise<void> {
      const name = `${id}-removed.${Date.now()}`
      await noteLeftover(name)
      try {
        await moveOver(folder, join(dirname(folder), name))
      } catch (error) {
        await forgetLeftover(name)
        if (hasCode(error, 'ENOENT')) return
        throw error
      }
      if (await deleteLeftover(name)) await forgetLeftover(name)
    },
  }
}

export function parseRegistry(stored: unknown): readonly InstalledAddon[] {
  const { addons } = fieldsOf(stored)
  const records = Array.isArray(addons) ? addons.flatMap(item => parseRecord(item) ?? []) : []
  return records.filter(({ id }, index) => records.findIndex(other => other.id === id) === index)
}

export function parseLeftovers(stored: unknown): readonly string[] {
  const { leftovers } = fieldsOf(stored)
  return Array.isArray(leftovers) ? leftovers.filter(isString).filter(name => LEFTOVER.test(name)) : []
}

function parseRecord(item: unknown): InstalledAddon | undefined {
  const { id, name, version, installedAt, python, base = null } = fieldsOf(item)
  if (!isAddonId(id) || !isString(name) || !isString(version) || !isString(installedAt)) return undefined
  if (typeof python !== 'boolean' || !(base === null || isAddonBase(base))) return undefined
  return { id, name, version, installedAt, python, base }
}
