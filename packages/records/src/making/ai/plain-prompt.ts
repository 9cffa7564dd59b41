/**
 * Claude Code runs a prompt that begins with "/usage" or the like as its own command and reports the command's
 * text as a successful reply. A line in front makes sure that the model gets it.
 */
export function plainPrompt(prompt: string): string {
  return prompt.trimStart().startsWith('/') ? `The request:\n${prompt}` : prompt
}
