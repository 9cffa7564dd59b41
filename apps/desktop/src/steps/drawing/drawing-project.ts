import { copyFile, link, mkdir, writeFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { basename, dirname, join, resolve } from 'node:path'
import type { MeasuredBlueprint } from '@vellora/records/blueprint/measured-blueprint.ts'
import { sentence, sentences } from '@vellora/records/core/sentence.ts'
import { readFontFileName } from '@vellora/records/drawing/font-file-names.ts'
import {
  DRAWING_GSAP,
  DRAWING_LOOK,
  DRAWING_SCRIPT_FAMILIES,
  type DrawingMedia,
  drawingPage,
} from '@vellora/records/drawing/general/general-drawing.ts'
import type { DrawingFace, DrawingLook } from '@vellora/records/drawing/general/general-drawing-frame.ts'
import { EMOJI_FONT, hasEmoji } from '@vellora/records/text-style/emoji-font.ts'
import { hasCode } from '../../base/error-code.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { remove } from '../../files/move-and-remove.ts'
import { FONT_SUBSET_RANGES, postFontFiles } from './post-font-files.ts'

export type DrawingProject = {
  readonly blueprint: MeasuredBlueprint
  /** The Post's folder, which the Blueprint's relative paths start from. */
  readonly post: string
  readonly project: string
  /** The shipped fonts folder. */
  readonly fonts: string
  readonly look?: DrawingLook
}

const FONTS_FOLDER = 'fonts'

/** Writes a folder with a Blueprint's page and all that the page loads. */
export async function writeDrawingProject(drawing: DrawingProject): Promise<void> {
  const { blueprint, project, look = DRAWING_LOOK } = drawing
  await remove(project)
  await mkdir(join(project, FONTS_FOLDER), { recursive: true })

  const faces: DrawingFace[] = []
  for (const family of new Set([look.font.family, ...DRAWING_SCRIPT_FAMILIES])) {
    faces.push(...(await copyFamily(family, drawing)))
  }
  if (hasEmoji(JSON.stringify(blueprint))) faces.push(await copyEmoji(drawing))
  const page = drawingPage(blueprint, { look, faces })
  if (!page.ok) throw new PermanentStepFailure(sentences(...page.problems))

  await copyFile(createRequire(import.meta.url).resolve('gsap/dist/gsap.min.js'), join(project, DRAWING_GSAP))
  for (const medium of page.value.media) await bringMedium(medium, drawing)
  await writeFile(join(project, 'index.html'), page.value.html)
}

/** Each face has its file's own weight: a family may ship in two, and the page must get the one that it asks for. */
async function copyFamily(
  family: string,
  { fonts, project }: DrawingProject,
): Promise<readonly DrawingFace[]> {
  const files = await postFontFiles(fonts, family)
  if (files.length === 0) {
    throw new PermanentStepFailure(
      sentence(
        "Vellora's font {family} is not on this computer, so the words cannot be drawn. Installing Vellora again puts it back.",
        { family },
      ),
    )
  }
  for (const file of files) await copyFile(file, join(project, FONTS_FOLDER, basename(file)))
  return files.flatMap(file => {
    const name = basename(file)
    const cut = readFontFileName(name, family)
    if (!cut) return []
    const unicodeRange = FONT_SUBSET_RANGES[cut.subset]
    return { family, weight: cut.weight, file: `${FONTS_FOLDER}/${name}`, unicodeRange }
  })
}

async function copyEmoji({ fonts, project }: DrawingProject): Promise<DrawingFace> {
  const { family, file } = EMOJI_FONT
  await copyFile(join(fonts, 'post', file), join(project, FONTS_FOLDER, file))
  return { family, weight: 400, file: `${FONTS_FOLDER}/${file}` }
}

/** Footage can be large, so it is copied only where it cannot be linked. */
async function bringMedium({ file, path }: DrawingMedia, { post, project }: DrawingProject): Promise<void> {
  const source = resolve(post, file)
  const target = join(project, path)
  await mkdir(dirname(target), { recursive: true })
  try {
    await link(source, target)
  } catch (cause) {
    if (!hasCode(cause, 'ENOENT')) return copyFile(source, target)
    throw new PermanentStepFailure(
      sentence(
        'The file {file} the Post draws is not in its folder, so it cannot be drawn. Make the step that brings it again.',
        { file },
      ),
      { cause },
    )
  }
}
