/*
 * Gathers the settings, the contact sheet and the visual script into the step that places things
 * on the painted plates. All of them are read before the step is returned, so a problem shows
 * before an AI is asked. The prompt and the finishing function share one script, which keeps the
 * shot numbers in the answer in line with it.
 */
import { isPositiveShare, isRecord, isText } from '@vellora/records/core/parsed.ts'
import { applyLayout, layoutPrompt, readVisualScript, type TextRules } from './layout-answer.ts'
import { filledSchema, type PreparedTextStep, type Settings, usableSetting } from './text-step-settings.ts'

/** Prepares the step that looks at the painted plates, on the sheet at a path, and places what moves on them. */
export function prepareLayout(
  prompt: string,
  settings: Settings,
  visual: unknown,
  sheet: unknown,
): PreparedTextStep {
  const setting = usableSetting(settings)
  const director = setting('director', isRecord, "Hollowfern's director settings")
  // Only the names of the turns matter here; what each turn holds is not looked at.
  const turns = Object.keys(
    usableSetting(director, 'director')('TURNS', isRecord, 'the turns a figure may be given'),
  )
  const text = readTextRules(setting('text', isRecord, 'the wording for how the narration is shown'))
  if (!isText(sheet)) throw new Error('has no contact sheet of the plates to show the AI.')
  const script = readVisualScript(visual)
  const coverMost = readCoverMost(settings)
  return {
    prompt: layoutPrompt(prompt, script, sheet, text),
    ...filledSchema(settings),
    // Without a limit the rule is left out entirely, and applyLayout then ignores any covers in
    // the answer.
    finish: answer => applyLayout(script, answer, { turns, ...(coverMost !== undefined && { coverMost }) }),
  }
}

function readTextRules(text: Settings): TextRules {
  const setting = usableSetting(text, 'text')
  // The key is both the setting's name and the place in the prompt.
  const words = (key: keyof TextRules) => setting(key, isText, 'words for the prompt')
  return {
    text_look: words('text_look'),
    text_area: words('text_area'),
    text_rule: words('text_rule'),
    caption_rule: words('caption_rule'),
    text_check: words('text_check'),
    ...(text.cover_rule !== undefined && { cover_rule: words('cover_rule') }),
  }
}

/** How much of the frame one cover may take; `undefined` where paintings are not covered. */
function readCoverMost(settings: Settings): number | undefined {
  // Only a missing setting turns covers off; one that is present has to hold a valid share.
  if (settings.cover === undefined) return undefined
  const cover = usableSetting(settings)('cover', isRecord, 'how much of a painting the director may cover')
  return usableSetting(cover, 'cover')('MAX_SHARE', isPositiveShare, 'a share of the frame')
}
