import { closeSync } from 'node:fs'
import { SETUP_LOCK } from './commands.mjs'
import { installPackages, layOutFonts, linkTranscriber } from './packages.mjs'
import { installSystemPrograms } from './system-programs.mjs'

/** Makes this computer ready to run and test Vellora. Quick when all is there. */
export async function bootstrap({ forTests }) {
  await installSystemPrograms({ forTests })
  await installPackages()
  await layOutFonts()
  linkTranscriber()
  if (SETUP_LOCK) closeSync(SETUP_LOCK)
}
