export const LIBRARY_CHANNELS = { pages: 'library:pages' } as const

export const ASSET_ACTIONS_CHANNELS = {
  move: 'asset-actions:move',
  rename: 'asset-actions:rename',
  copy: 'asset-actions:copy',
  remove: 'asset-actions:remove',
  paste: 'asset-actions:paste',
  removeFolder: 'asset-actions:remove-folder',
  makeFolder: 'asset-actions:make-folder',
  moveFolder: 'asset-actions:move-folder',
  renameFolder: 'asset-actions:rename-folder',
} as const
