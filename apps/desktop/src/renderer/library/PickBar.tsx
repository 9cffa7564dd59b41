import { t } from '@vellora/records/core/words.ts'
import { Button } from '../kit/controls/Button.tsx'
import { TickBox } from '../kit/controls/ChoiceRow.tsx'
import type { MenuPlace } from '../kit/layers/placement.ts'
import { itemCountWords } from '../logic/library.ts'
import type { ItemCommands } from './library-commands.ts'
import type { LibraryPicks } from './library-picks.ts'

type PickBarProps = {
  readonly picks: LibraryPicks
  readonly commands: ItemCommands
  readonly onMore: (at: MenuPlace) => void
}

export function PickBar({ picks: { items, clear }, commands: { move, copy, remove }, onMore }: PickBarProps) {
  const folders = items.filter(({ kind }) => kind === 'folder').length
  const small = { variant: 'ghost', size: 'sm' } as const
  return (
    <div className="lib-pickbar" role="toolbar" aria-label={t('Picked')}>
      <Button
        {...small}
        icon="x"
        aria-label={t('Clear the selection')}
        title={t('Clear the selection')}
        onClick={clear}
      />
      <b className="vl-truncate" role="status">
        {t('{what} selected', { what: itemCountWords(items.length - folders, folders) })}
      </b>
      {move && (
        <Button {...small} icon="folder" onClick={move}>
          {t('Move')}
        </Button>
      )}
      {copy && (
        <Button {...small} icon="copy" onClick={copy}>
          {t('Copy')}
        </Button>
      )}
      {remove && (
        <Button {...small} icon="trash" destructive onClick={remove}>
          {t('Delete')}
        </Button>
      )}
      {copy && !move && (
        <span className="vl-small vl-muted vl-truncate">{t('The Brand folder stays where it is.')}</span>
      )}
      <Button
        {...small}
        icon="more"
        aria-label={t('More')}
        title={t('More')}
        aria-haspopup="menu"
        onClick={event => onMore({ button: event.currentTarget.getBoundingClientRect() })}
      />
    </div>
  )
}

type PickBoxProps = { readonly name: string; readonly isPicked: boolean; readonly onToggle: () => void }

export function PickBox({ name, isPicked, onToggle }: PickBoxProps) {
  return (
    <TickBox
      className="lib-pick-box"
      aria-label={t('Select {name}', { name })}
      checked={isPicked}
      onChange={onToggle}
    />
  )
}
