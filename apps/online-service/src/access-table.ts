/*
 * Lists, for the routes of the online service, who may call them and which of two size limits
 * their JSON bodies have. A row's key is the method, a space and the path with its placeholders
 * still in braces, spelt just as the route declares it. Its value is the kind of caller alone, or
 * a pair of that kind and "much" where the larger limit holds. The size is looked up here by that
 * same key, so a changed path needs its row changed with it, or the route falls back to the small
 * limit.
 */
import type { MemberAccess } from '@vellora/records/people/page.ts'

/**
 * Who may call a route:
 * - `open`: anybody. `signed_link`: anybody who has a link that the service signed.
 * - `person`: anybody signed in. `computer`: the same, but not on a phone. `operator`: the service's operator.
 * - `owner`: the person whose phone, Computer, Notification or Invitation the path names.
 * - `viewer`, `editor`, `manager`: a Member with at least this access to the Page, or to the Page of the Post.
 * - `maker`: the Post's Maker.
 */
export type Caller =
  'open' | 'signed_link' | 'person' | 'computer' | 'operator' | 'owner' | MemberAccess | 'maker'

/** The largest JSON body that a route takes. Everybody else's calls wait while one is taken apart. */
export const BODY_MAX_BYTES = {
  little: 64 * 1024,
  /** For Recipes, what steps made, lists of files, and captions, of which Facebook takes 63,000 letters. */
  much: 1024 * 1024,
}

/**
 * Who may call each route, by area, and where much may be sent. The routes enforce the first themselves;
 * `access-table.test.ts` calls every one of them to see that they do, so a right can't change unless it is changed in
 * both places.
 */
export const ACCESS_TABLE: Readonly<Record<string, Caller | readonly [Caller, 'much']>> = {
  'GET /sign-up/status': 'open',
  'POST /users': 'open',
  'POST /sessions': 'open',
  'GET /session': 'person',
  'DELETE /session': 'person',

  'PUT /profile/display-name': 'person',
  'PUT /profile/username': 'person',
  'PUT /profile/email': 'person',
  'POST /profile/email/confirmation': 'person',
  'PUT /profile/password': 'person',
  'POST /profile/photo': 'person',
  'DELETE /profile/photo': 'person',
  'GET /user-photos/{userId}/{photoId}': 'person',

  'POST /phones/codes': 'person',
  'POST /phones': 'open',
  'GET /phones': 'person',
  'DELETE /phones/{phoneId}': 'owner',
  'GET /computers': 'person',
  'DELETE /computers/{computerId}': 'owner',
  'POST /computer/heartbeat': 'computer',
  'GET /addons': 'person',
  'GET /pages/{pageId}/computers': 'viewer',
  'POST /pages/{pageId}/making': 'editor',

  'GET /pages': 'person',
  'POST /pages': 'person',
  'GET /pages/{pageId}/settings': 'manager',
  'POST /pages/{pageId}/settings': 'manager',
  'DELETE /pages/{pageId}': 'manager',
  'POST /pages/{pageId}/logo': 'manager',
  'DELETE /pages/{pageId}/logo': 'manager',
  'GET /page-logos/{pageId}/{logoId}': 'open',

  'GET /pages/{pageId}/members': 'viewer',
  'POST /pages/{pageId}/members/{userId}': 'manager',
  // Anybody may also remove themselves.
  'DELETE /pages/{pageId}/members/{userId}': 'manager',

  'GET /pages/{pageId}/invitations': 'manager',
  'POST /pages/{pageId}/invitations': 'manager',
  'POST /pages/{pageId}/invitations/{invitationId}/resend': 'manager',
  'DELETE /pages/{pageId}/invitations/{invitationId}': 'manager',
  'POST /invitations/{invitationId}/accept': 'owner',

  'GET /operator/invitations': 'operator',
  'POST /operator/invitations': 'operator',
  'POST /operator/invitations/{invitationId}/resend': 'operator',
  'DELETE /operator/invitations/{invitationId}': 'operator',

  'GET /notifications': 'person',
  'POST /notifications/{notificationId}/read': 'owner',
  'POST /notifications/read-all': 'person',
  'POST /notifications/pop-ups': 'computer',

  'GET /notification-settings': 'person',
  'PUT /notification-settings/{event}': 'person',

  'GET /home': 'person',
  'GET /calendar': 'person',
  'POST /pages/{pageId}/posts/{postId}/move': 'editor',

  'GET /pages/{pageId}/channels': 'viewer',
  'GET /pages/{pageId}/channels-screen': 'viewer',
  'POST /pages/{pageId}/channels/{platform}': 'manager',
  'POST /pages/{pageId}/channels/{channelId}/disconnect': 'manager',
  'GET /channel-logins/{token}': 'open',
  'POST /channel-logins/{token}': 'open',

  'GET /storage/parts/{uploadId}': 'signed_link',
  'PUT /storage/parts/{uploadId}/{partNumber}': 'signed_link',
  'GET /storage/files/{fileId}': 'signed_link',

  'GET /computer/making': 'computer',
  'GET /computer/making/cleanup': 'computer',
  'GET /computer/manual-making/{postId}': 'maker',

  'POST /pages/{pageId}/posts/{postId}/pick-up': 'editor',
  'GET /pages/{pageId}/posts/{postId}/take-over': 'editor',
  'POST /pages/{pageId}/posts/{postId}/take-over': 'editor',

  'POST /pages/{pageId}/pipelines/{pipelineId}/trial-post': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/trial-post/stop': 'editor',

  'POST /pages/{pageId}/posts/{postId}/making/step': 'maker',
  'POST /pages/{pageId}/posts/{postId}/making/pause': 'maker',
  'POST /pages/{pageId}/posts/{postId}/making/continue': 'maker',
  'POST /pages/{pageId}/posts/{postId}/making/fail': 'maker',
  'POST /pages/{pageId}/posts/{postId}/making/trial-made': 'maker',
  'POST /pages/{pageId}/posts/{postId}/ai-usage/waits': 'maker',
  'POST /pages/{pageId}/posts/{postId}/ai-usage/over': 'maker',
  'POST /pages/{pageId}/posts/{postId}/cost-approval/waits': 'maker',
  'POST /pages/{pageId}/posts/{postId}/redo/waits': 'maker',
  'POST /pages/{pageId}/posts/{postId}/redo/recipe': 'maker',

  'PUT /posts/{postId}/versions/{version}/begun': 'maker',
  'PUT /posts/{postId}/versions/{version}/steps/{stepId}': ['maker', 'much'],
  'PUT /posts/{postId}/versions/{version}/steps/{stepId}/answer': ['editor', 'much'],
  'GET /posts/{postId}/versions/{version}/steps': 'editor',
  'DELETE /posts/{postId}/versions/{version}/steps': 'maker',
  'GET /pages/{pageId}/pipelines/{pipelineId}/step-times': 'editor',

  'POST /posts/{postId}/versions/{version}/steps/{stepId}/files/upload-links': ['maker', 'much'],
  'POST /posts/{postId}/versions/{version}/steps/{stepId}/files/finish': ['maker', 'much'],
  'GET /posts/{postId}/versions/{version}/files': 'editor',

  'POST /posts/{postId}/versions/{version}/upload-links': 'maker',
  'POST /posts/{postId}/versions/{version}/picture-links': 'maker',
  'POST /posts/{postId}/versions/{version}/reel-links': 'maker',
  'PUT /posts/{postId}/versions/{version}/frames/{frame}': 'maker',
  'POST /posts/{postId}/versions/{version}/finish': ['maker', 'much'],

  'GET /pages/{pageId}/posts/{postId}/versions/{version}/video-link': 'viewer',
  'GET /pages/{pageId}/posts/{postId}/versions/{version}/cover': 'viewer',
  'GET /pages/{pageId}/posts/{postId}/versions/{version}/frames/{frame}': 'viewer',
  'GET /pages/{pageId}/posts/{postId}/versions/{version}/pictures': 'viewer',

  'GET /pages/{pageId}/posts/{postId}': 'viewer',
  'POST /pages/{pageId}/posts/{postId}/approve': ['editor', 'much'],
  'POST /pages/{pageId}/posts/{postId}/post-now': 'editor',
  'POST /pages/{pageId}/posts/{postId}/captions': ['editor', 'much'],
  'POST /pages/{pageId}/posts/{postId}/pull-back': 'editor',
  'POST /pages/{pageId}/posts/{postId}/delete': 'editor',
  'POST /pages/{pageId}/posts/{postId}/redo': 'editor',
  'POST /pages/{pageId}/posts/{postId}/remake/here': 'editor',
  'POST /pages/{pageId}/posts/{postId}/remake/stop': 'editor',
  'POST /pages/{pageId}/posts/{postId}/making/retry-step': 'editor',
  'POST /pages/{pageId}/posts/{postId}/publishing/retry': 'editor',
  'POST /pages/{pageId}/posts/{postId}/publish-now': 'editor',
  'POST /pages/{pageId}/posts/{postId}/channels': 'editor',
  'POST /pages/{pageId}/posts/{postId}/tiktok-choices': 'editor',
  'POST /pages/{pageId}/posts/{postId}/versions/{version}/cover': 'editor',
  'POST /pages/{pageId}/posts/{postId}/versions/{version}/pictures': 'editor',
  'POST /pages/{pageId}/posts/{postId}/fix': 'maker',
  'POST /pages/{pageId}/posts/{postId}/redo/ok': 'maker',
  'POST /pages/{pageId}/posts/{postId}/making/retry': 'maker',
  'POST /pages/{pageId}/posts/{postId}/cost-approval/ok': 'maker',
  'POST /pages/{pageId}/posts/{postId}/cost-approval/stop': 'maker',
  'POST /pages/{pageId}/posts/{postId}/let-go': 'maker',
  'PUT /pages/{pageId}/posts/{postId}/versions/{version}/cover': 'editor',
  'PUT /pages/{pageId}/posts/{postId}/versions/{version}/pictures': 'editor',
  'GET /pages/{pageId}/posts/{postId}/channels/{channelId}/tiktok-creator': 'editor',
  'GET /pages/{pageId}/posts/{postId}/music': 'viewer',
  'POST /pages/{pageId}/posts/{postId}/music': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/posts/snap': 'editor',
  'GET /p/{postId}/{version}/{number}.jpg': 'signed_link',

  'POST /plates/grok': ['maker', 'much'],
  'GET /plates/grok/{postId}/{request}/{file}': 'maker',
  'POST /plates/klein': 'maker',

  'GET /pages/{pageId}/pipelines/{pipelineId}/settings': 'viewer',
  'POST /pages/{pageId}/pipelines/{pipelineId}/settings': 'editor',
  'GET /pages/{pageId}/pipelines/{pipelineId}/rules-look': 'viewer',
  'POST /pages/{pageId}/pipelines/{pipelineId}/rules-look': 'editor',
  'GET /pages/{pageId}/pipelines/{pipelineId}/text-style': 'viewer',
  'POST /pages/{pageId}/pipelines/{pipelineId}/text-style': 'editor',

  'GET /pages/{pageId}/library': 'viewer',
  'GET /pages/{pageId}/assets/{assetId}/download-link': 'editor',
  'POST /pages/{pageId}/assets': 'editor',
  'POST /pages/{pageId}/assets/{assetId}/upload-links': 'editor',
  'POST /pages/{pageId}/assets/{assetId}/finish': ['editor', 'much'],
  'POST /pages/{pageId}/assets/{assetId}/move': 'editor',
  'POST /pages/{pageId}/assets/{assetId}/rename': 'editor',
  'POST /pages/{pageId}/assets/{assetId}/copy': 'editor',
  'DELETE /pages/{pageId}/assets/{assetId}': 'editor',
  'POST /pages/{pageId}/folders': 'editor',
  'POST /pages/{pageId}/folders/{folderId}/move': 'editor',
  'POST /pages/{pageId}/folders/{folderId}/rename': 'editor',
  'DELETE /pages/{pageId}/folders/{folderId}': 'editor',
  'POST /pages/{pageId}/library/undo-filing': 'editor',
  'PUT /pages/{pageId}/pipelines/{pipelineId}/linked-assets': 'editor',

  'DELETE /pages/{pageId}/pipelines/{pipelineId}': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/copy': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/rename': 'editor',
  'GET /phone': 'open',
  'GET /phone/posts': 'person',
  'POST /pages/{pageId}/posts/{postId}/phone-ask': 'editor',
  'POST /pages/{pageId}/posts/{postId}/phone-ask/ok': 'editor',
  'POST /pages/{pageId}/posts/{postId}/phone-ask/cancel': 'editor',
  'GET /computer/phone-starts': 'computer',
  'POST /pages/{pageId}/posts/{postId}/phone-start': 'editor',

  'GET /computer/clips/taken': 'computer',
  'POST /pages/{pageId}/pipelines/{pipelineId}/clips': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/clips/refused': 'editor',
  'POST /computer/handoff-problem': 'computer',

  'GET /computer/autopilot': 'computer',
  'POST /computer/autopilot/waiting': 'computer',
  'GET /autopilot': 'person',
  'POST /pages/{pageId}/pipelines/{pipelineId}/autopilot': 'editor',
  'GET /pages/{pageId}/pipelines/{pipelineId}/evening-pick-up': 'viewer',
  'POST /pages/{pageId}/pipelines/{pipelineId}/evening-pick-up': 'editor',
  'DELETE /pages/{pageId}/pipelines/{pipelineId}/evening-pick-up': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/channels': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/cadence': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/end-date': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/restart': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/pause': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/resume': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/go-live': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/suggestion/not-now': 'editor',

  'POST /pages/{pageId}/pipelines': ['editor', 'much'],
  'POST /unmet-requests': 'person',
  'POST /pages/{pageId}/unmet-requests': 'editor',
  'POST /pages/{pageId}/build-outcomes': 'editor',
  'GET /pages/{pageId}/pipelines-list': 'viewer',

  'GET /pages/{pageId}/pipelines/{pipelineId}/recipe': 'viewer',
  'POST /pages/{pageId}/pipelines/{pipelineId}/recipe': ['editor', 'much'],
  'GET /pages/{pageId}/pipelines/{pipelineId}/recipe/sources': 'viewer',
  'POST /pages/{pageId}/pipelines/{pipelineId}/recipe/start': ['editor', 'much'],

  'GET /pages/{pageId}/pipelines/{pipelineId}/ideas': 'viewer',
  'POST /pages/{pageId}/pipelines/{pipelineId}/ideas': 'editor',
  'DELETE /pages/{pageId}/pipelines/{pipelineId}/ideas/{ideaId}': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/ideas/{ideaId}/move': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/ideas/{ideaId}/restore': 'editor',
  'PUT /pages/{pageId}/posts/{postId}/idea': 'editor',
  'PUT /pages/{pageId}/posts/{postId}/theme': 'editor',

  'GET /pages/{pageId}/pipelines/{pipelineId}/lessons': 'viewer',
  'POST /pages/{pageId}/pipelines/{pipelineId}/lessons': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/lessons/came-back': 'editor',
  'PUT /pages/{pageId}/pipelines/{pipelineId}/lessons/{lessonId}': 'editor',
  'DELETE /pages/{pageId}/pipelines/{pipelineId}/lessons/{lessonId}': 'editor',
  'POST /pages/{pageId}/pipelines/{pipelineId}/lessons/{lessonId}/restore': 'editor',
  'PUT /pages/{pageId}/pipelines/{pipelineId}/lessons/{lessonId}/checked': 'editor',
  'GET /pages/{pageId}/pipelines/{pipelineId}/recent-fixes': 'editor',

  'GET /pages/{pageId}/pipelines/{pipelineId}/trial-post': 'viewer',
  'PUT /pages/{pageId}/builds': 'editor',

  'POST /pages/{pageId}/posts/{postId}/make-new': 'editor',

  'GET /pages/{pageId}/posts/{postId}/story-memory': 'editor',

  'GET /pages/{pageId}/stats': 'viewer',
  'GET /pages/{pageId}/stats/posts': 'viewer',
  'GET /pages/{pageId}/stats/best-times': 'viewer',
  'GET /pages/{pageId}/stats/pipelines': 'viewer',

  'GET /': 'open',
  'GET /terms': 'open',
  'GET /privacy': 'open',
  'GET /help': 'open',
  'GET /he/help': 'open',
  'GET /getting-started': 'open',
  'GET /he/getting-started': 'open',
  'GET /forgot-password': 'open',
  'POST /forgot-password': 'open',
  'GET /forgot-password/{token}': 'open',
  'POST /forgot-password/{token}': 'open',
  'GET /confirm-email/{token}': 'open',
  'GET /invitations/{token}': 'open',
  'POST /confirm-email/{token}': 'open',
  'POST /late-links/{token}': 'open',
}

/** How much JSON a route takes at once. */
export function bodyMaxOf({ method, path }: { readonly method: string; readonly path: string }): number {
  // A row written as a pair means the larger limit, since "much" is the only second value its type
  // allows. "POST /plates/grok" has the pair of "maker" and "much" and gets 1024 * 1024 =
  // 1,048,576 bytes; "POST /plates/klein" is plain "maker" and gets 64 * 1024 = 65,536. A key
  // without a row is no array either, so it gets the small limit and no error. The path must
  // therefore be the route's pattern: one with a real id in place of "{postId}" finds no row, and
  // a large body would be held to the small limit.
  return BODY_MAX_BYTES[Array.isArray(ACCESS_TABLE[`${method} ${path}`]) ? 'much' : 'little']
}
