import type { DeleteShown, MoveShown } from '@vellora/records/agent/changes/agent-files.ts'
import { deleteCardWords, libraryMoveCardWords } from '../../logic/agent/change-cards-library.ts'
import { libraryChangedNotice, pageChangedNotice } from '../../shared/change-notices.ts'
import { ChangeCard } from './ChangeCard.tsx'
import { useChangeLive } from './change-live.ts'

const DELETE_NOTICES = {
  delete_asset: libraryChangedNotice,
  remove_page_logo: pageChangedNotice,
  // The online service notifies every screen of a deleted Post.
  delete_post: undefined,
}

export function LibraryMoveCard({ block }: { readonly block: MoveShown }) {
  const moved = useChangeLive(block.id) ?? { done: block.done ?? 0, total: block.count }
  const words = libraryMoveCardWords(block, moved)
  return (
    <ChangeCard
      block={block}
      words={words}
      names={[block.to.name, ...(block.files ?? []).flatMap(({ name, from }) => [name, from])]}
      tile={{ icon: 'folder' }}
      progress={{ percent: Math.round((moved.done / block.count) * 100), label: words.progressName }}
      onChanged={libraryChangedNotice}
      failsPartWay
      undoAfterFailure
    />
  )
}

export function DeleteCard({ block }: { readonly block: DeleteShown }) {
  const users = block.action === 'delete_asset' && block.usedBy !== 'every' ? block.usedBy : []
  return (
    <ChangeCard
      block={block}
      words={deleteCardWords(block)}
      names={[block.what.name, block.action === 'delete_post' ? block.what.pipeline : undefined, ...users]}
      tile={{ icon: 'trash', tone: 'warn' }}
      onChanged={DELETE_NOTICES[block.action]}
    />
  )
}
