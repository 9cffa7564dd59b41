import { fieldsOf } from '@vellora/records/core/parsed.ts'
import type { LibraryAsset } from '@vellora/records/library/library.ts'
import { linksAsset } from '@vellora/records/library/library-use.ts'
import { musicFoldersOf } from '@vellora/records/library/pipeline-assets.ts'
import { MUSIC_CHANGE_NOTE, trackTitle } from '@vellora/records/making/music-change-note.ts'
import type { MusicAnswer } from '@vellora/records/posts/picture-post.ts'
import { invalid, notFound, refuse } from '../../base/refusal.ts'
import { libraryContents, linksOf } from '../../domain/library.ts'
import { saveChoices } from '../../domain/posts/post-choices.ts'
import { musicOf } from '../../domain/posts/post-music.ts'
import { pipelineOfPost } from '../../domain/posts/post-sheet.ts'
import type { Post } from '../../domain/posts/posts.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { PageCall, Route } from '../../http/route.ts'
import { waitingVersion } from './post-approval.ts'
import { postAsked, postPress, refusePost } from './post-routes.ts'
import { startRedo } from './post-send-back.ts'

export const MUSIC_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: '/pages/{pageId}/posts/{postId}/music',
    access: 'viewer',
    answer: call => ok(musicAnswer(call, postAsked(call))),
  },
  postPress('music', editMusic),
]

function editMusic(call: PageCall, post: Post): Answer {
  const { store, live } = call.service
  const { music, choices } = musicAnswer(call, post)
  const { action, assetId } = fieldsOf(call.body)
  if (action === 'change') {
    const version = waitingVersion(call, post)
    const track =
      choices.find(choice => choice.assetId === assetId) ?? refuse(400, 'invalid', { problem: 'not_a_track' })
    saveChoices(store, post.id, { musicOff: false })
    const redo = startRedo(call, post, version, `${MUSIC_CHANGE_NOTE}${track.name}.`)
    return ok({ ...musicAnswer(call, postAsked(call)), redo: { version: redo.version } })
  }
  if (action !== 'remove' && action !== 'add') invalid([{ field: 'action', rule: 'invalid' }])
  if (!music.canRemove)
    refusePost(call, post, 'not_waiting', {
      text: "This Post's music can't be changed now. Look at the Post again.",
    })
  saveChoices(store, post.id, { musicOff: action === 'remove' })
  live.changed(post.pageId, 'posts')
  return ok(musicAnswer(call, post))
}

function musicAnswer({ service: { store } }: PageCall, post: Post): MusicAnswer {
  const music = musicOf(store, post, pipelineOfPost(store, post)) ?? notFound()
  const { folders, assets } = libraryContents(store, post.pageId)
  const links = linksOf(store, post.pipelineId)
  const musicFolders = musicFoldersOf(folders, links)
  const plays = ({ id, folderId }: LibraryAsset) =>
    musicFolders.size > 0 ? musicFolders.has(folderId) : linksAsset(links, id)
  const tracks = assets.filter(asset => asset.type === 'audio' && plays(asset))
  return { music, choices: tracks.map(({ id, name }) => ({ assetId: id, name: trackTitle(name) })) }
}
