// What a video bundle holds. The build writes it; the renderer and the bundle's own page read it.

export const BUNDLE_PAGE = 'index.html'
export const BUNDLE_SCRIPT = 'compositions.js'
export const BUNDLE_FONTS = 'fonts'
/** The names of the font files as a JSON list, since a page cannot look into a folder. */
export const BUNDLE_FONT_LIST = 'fonts.json'
/** Filled by each render with the pictures and footage of its Post. */
export const BUNDLE_PUBLIC = 'public'
