export const SETTINGS_CHANNELS = {
  computer: 'settings:computer',
  changeComputer: 'settings:change-computer',
} as const

/** With a language behind it, the page argument that tells the window which language it speaks. */
export const LANGUAGE_ARGUMENT = '--vellora-language='
