import { OWN_CHANGE_TABLES } from '../../domain/posts/own-changes.ts'
import { POST_CHOICE_TABLES } from '../../domain/posts/post-choices.ts'
import { postSheet } from '../../domain/posts/post-sheet.ts'
import { type Answer, ok } from '../../http/answer.ts'
import type { Area, PageCall } from '../../http/route.ts'
import { APPROVAL_ROUTES } from './post-approval.ts'
import { CHOICE_ROUTES } from './post-choices.ts'
import { MUSIC_ROUTES } from './post-music.ts'
import { PICTURE_ROUTES } from './post-pictures.ts'
import { REMAKE_ROUTES } from './post-remakes.ts'
import { RETRY_ROUTES } from './post-retries.ts'
import { postAsked } from './post-routes.ts'
import { SEND_BACK_ROUTES } from './post-send-back.ts'
import { SNAP_ROUTE } from './post-snap.ts'

/** One Post, and all that people do with it. */
export const postSheetArea: Area = {
  routes: [
    { method: 'GET', path: '/pages/{pageId}/posts/{postId}', access: 'viewer', answer: showPost },
    ...APPROVAL_ROUTES,
    ...SEND_BACK_ROUTES,
    ...REMAKE_ROUTES,
    ...RETRY_ROUTES,
    ...CHOICE_ROUTES,
    ...PICTURE_ROUTES,
    ...MUSIC_ROUTES,
    SNAP_ROUTE,
  ],
  migrations: { area: 'post-choices', scripts: [POST_CHOICE_TABLES, OWN_CHANGE_TABLES] },
}

function showPost(call: PageCall): Answer {
  const { service, page, session, access } = call
  return ok(postSheet(service, postAsked(call), { page, session, access }))
}
