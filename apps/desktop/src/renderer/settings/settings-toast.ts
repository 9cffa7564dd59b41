/** Tells the person what was done, in the one toast that the tabs share. */
export type SettingsToast = (title: string, text?: string) => void
