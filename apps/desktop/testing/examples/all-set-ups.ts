import { readdirSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { SetUp } from './set-up.ts'

const FOLDER = join(import.meta.dirname, 'set-ups')

export const EXAMPLE_NAMES: readonly string[] = readdirSync(FOLDER).map(file => basename(file, '.ts'))

export async function setUpOf(name: string): Promise<SetUp> {
  if (!EXAMPLE_NAMES.includes(name))
    throw new Error(`There is no Example "${name}": ${EXAMPLE_NAMES.join(', ')}.`)
  return (await import(new URL(`set-ups/${name}.ts`, import.meta.url).href)).setUp
}
