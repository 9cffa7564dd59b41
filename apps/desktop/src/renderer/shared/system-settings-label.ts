export const SYSTEM_SETTINGS_LABEL = 'Open System Settings'
