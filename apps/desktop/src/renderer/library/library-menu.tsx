import { t } from '@vellora/records/core/words.ts'
import { Icon } from '../kit/display/Icon.tsx'
import type { IconName } from '../kit/display/icons.ts'
import type { PopupMenuEntry } from '../kit/layers/PopupMenu.tsx'
import { shownFolderName } from '../logic/library.ts'
import type { Command, ItemCommands, PlaceCommands } from './library-commands.ts'

/** The key hints are for Windows and Linux, then for macOS. */
type Entry = readonly [run: Command, icon: IconName, label: string, keys?: string, macKeys?: string]

export function backgroundMenu(
  commands: PlaceCommands & { readonly addFiles: Command; readonly selectAll: Command },
) {
  return menuOf([
    [
      [commands.paste, 'paste', t('Paste'), 'Ctrl+V', '⌘V'],
      [commands.newFolder, 'folderPlus', t('New Folder')],
      [commands.addFiles, 'upload', t('Add files')],
    ],
    [[commands.selectAll, 'checkCircle', t('Select all'), 'Ctrl+A', '⌘A']],
  ])
}

export function itemMenu({ folder, inside, ...commands }: ItemCommands) {
  return menuOf([
    [
      [commands.open, folder ? 'folderOpen' : 'eye', t('Open'), 'Enter', '↩'],
      [commands.download, 'download', t('Download')],
    ],
    [
      [commands.cut, 'cut', t('Cut'), 'Ctrl+X', '⌘X'],
      [commands.copy, 'copy', t('Copy'), 'Ctrl+C', '⌘C'],
      [inside?.paste, 'paste', t('Paste into {name}', { name: folder ? shownFolderName(folder) : '' })],
    ],
    [
      [commands.rename, 'edit', t('Rename'), 'F2'],
      [commands.move, 'folder', t('Move to…')],
      [commands.copyToPage, 'external', t('Copy to another Page…')],
      [inside?.newFolder, 'folderPlus', t('New Folder inside')],
    ],
    [[commands.properties, 'info', t('Properties'), 'Alt+Enter', '⌘I']],
    [[commands.remove, 'trash', t('Delete'), 'Del', '⌘⌫']],
  ])
}

/** Drops the entries that are not offered, and draws a line between the groups that are left. */
function menuOf(groups: readonly (readonly Entry[])[]): readonly PopupMenuEntry[] {
  const isMac = window.vellora.platform === 'darwin'
  return groups
    .map(group =>
      group.flatMap(([run, icon, label, keys, macKeys]) =>
        run
          ? [
              {
                key: icon,
                label,
                icon: <Icon name={icon} />,
                keys: isMac ? macKeys : keys,
                danger: icon === 'trash',
                run,
              },
            ]
          : [],
      ),
    )
    .filter(group => group.length > 0)
    .flatMap((group, at): readonly PopupMenuEntry[] => (at === 0 ? group : ['line', ...group]))
}
