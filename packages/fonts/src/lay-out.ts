/** Run by script/bootstrap: `node lay-out.ts FOLDER`. */
import { writeShippedFonts } from './shipped-fonts.ts'

const folder = process.argv[2]
if (!folder) throw new Error('Name the folder that the fonts go into.')
writeShippedFonts(folder)
