import type { PictureLooks } from '@vellora/records/compositions/pictures/picture-settings.ts'

/** The colours that a picture of words may have; the AI chooses one by its name. */
export const QUOTE_LOOKS: PictureLooks = {
  midnight: { background: '#14213d', text: '#f5efe6', accent: '#fca311' },
  paper: { background: '#f4efe6', text: '#1f2937', accent: '#b45309' },
  clay: { background: '#b5523b', text: '#fff4e8', accent: '#ffd9a8' },
  forest: { background: '#1f3d2e', text: '#f1f5ec', accent: '#e9c46a' },
  dusk: { background: '#3a2a4d', text: '#f7eefc', accent: '#f4a6c0' },
}

export const QUOTE_LOOK_NAMES = Object.keys(QUOTE_LOOKS)
