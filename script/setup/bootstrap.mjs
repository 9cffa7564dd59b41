import { installPackages, layOutFonts, linkTranscriber } from './packages.mjs'
import { installSystemPrograms } from './system-programs.mjs'

/** Makes this computer ready to run and test Vellora. Quick when all is there. */
export async function bootstrap({ forTests }) {
  installSystemPrograms({ forTests })
  await installPackages()
  await layOutFonts()
  linkTranscriber()
}
