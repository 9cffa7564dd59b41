export const BLENDER_ADDON = 'blender'

/** Where each Add-on keeps its parts in its own folder. The catalogue's pinned files are placed by the same paths. */
export const ADDON_LAYOUT = {
  chatterbox: { weights: 'weights' },
  earshot: { source: 'source', clap: 'models/clap', ast: 'models/ast', home: 'home' },
  blender: { folder: 'blender', addon: 'site/blender_mcp/bundled/addon.py' },
  lyricTiming: { source: 'source', separator: 'models/separator', whisper: 'models/whisper' },
} as const
