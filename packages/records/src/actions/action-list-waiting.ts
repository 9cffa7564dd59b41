import {
  type ActionKind,
  type NeverEntry,
  neverEntry,
  notMovedYet,
  type WaitingEntry,
  wordPair,
} from './action-list-entries.ts'

const change = ofKind('change')
const deletion = ofKind('delete')
const spending = ofKind('spend')
const read = ofKind('read')
const publishing = ofKind('publish')

/** What stays on the screens for now; the agent sends the Member there. */
export const NOT_MOVED_YET: readonly WaitingEntry[] = [
  ...notMovedYet('library', 'editor', {
    save_text_asset: change("Changing a file's words", 'לשנות את המילים של קובץ', 'library.saveText'),
    rename_asset: change('Renaming a file', 'לשנות שם של קובץ', 'assets.rename'),
    copy_asset: change('Copying files', 'להעתיק קבצים', 'assets.copy', 'assets.paste'),
    delete_folder: deletion('Deleting a Folder', 'למחוק תיקייה', 'assets.removeFolder'),
    make_folder: change('Making a Folder', 'ליצור תיקייה', 'assets.makeFolder'),
    move_folder: change('Moving a Folder', 'להעביר תיקייה', 'assets.moveFolder'),
    rename_folder: change('Renaming a Folder', 'לשנות שם של תיקייה', 'assets.renameFolder'),
    add_files: spending(
      'Adding files to the Library',
      'להוסיף קבצים לספרייה',
      'libraryFiling.file',
      'libraryFiling.choose',
      'libraryFiling.pathOf',
      'libraryFiling.measure',
      'libraryFiling.onProgress',
      'libraryFiling.resend',
    ),
    stop_adding_files: deletion('Stopping files being added', 'לעצור הוספת קבצים', 'libraryFiling.cancel'),
    undo_adding_files: deletion(
      'Taking back files that were added',
      'לבטל הוספת קבצים',
      'libraryFiling.undo',
    ),
    download_asset: read('Downloading a file', 'להוריד קובץ', 'postDownload.saveAsset'),
  }),
  ...notMovedYet('pipelines', 'editor', {
    make_pipeline: change('Making a Pipeline', 'ליצור מסלול תוכן', 'firstRun.makePipeline'),
    rename_pipeline: change('Renaming a Pipeline', 'לשנות שם של מסלול תוכן', 'pipelines.rename'),
    copy_pipeline: change('Copying a Pipeline', 'להעתיק מסלול תוכן', 'pipelines.copy'),
    set_end_date: change(
      "Changing a Pipeline's end date",
      'לשנות את תאריך הסיום של מסלול תוכן',
      'pipelines.setEndDate',
      'pipelines.restart',
    ),
    delete_pipeline: deletion('Deleting a Pipeline', 'למחוק מסלול תוכן', 'pipelines.deletePipeline'),
    make_test_post: spending('Making the test Post', 'ליצור את פוסט הבדיקה', 'making.makeTrial'),
    stop_build: change('Stopping a Build', 'לעצור בנייה', 'builds.stop', 'buildTakes.stop'),
    carry_on_build: spending(
      'Carrying a Build on into the last of the Claude plan',
      'להמשיך בנייה עם שארית תוכנית ה-Claude',
      'builds.carryOn',
    ),
    build_again: change('Trying a Build again', 'לנסות בנייה שוב', 'builds.again'),
    keep_build_result: change('Keeping what a Build made', 'לשמור את מה שהבנייה יצרה', 'buildResult.accept'),
    delete_build_result: deletion(
      'Deleting what a Build made',
      'למחוק את מה שהבנייה יצרה',
      'buildResult.leaveOut',
    ),
    make_takes: spending(
      'Making three takes of a Build and finishing the one picked',
      'ליצור שלושה טייקים של הבנייה ולסיים את זה שנבחר',
      'buildTakes.make',
      'buildTakes.pick',
    ),
    see_build_change: read(
      'Seeing how long a change to the test Post takes',
      'לראות כמה זמן שינוי בפוסט הבדיקה לוקח',
      'buildChange.plan',
    ),
    make_build_change: spending(
      'Changing what a Build made',
      'לשנות את מה שהבנייה יצרה',
      'buildChange.start',
    ),
    stop_test_post: change('Stopping the test Post', 'לעצור את פוסט הבדיקה', 'making.stopTrial'),
    say_evening_ok: spending(
      'Saying OK to picking up the evening before',
      'לאשר איסוף בערב שלפני',
      'autopilot.sayEveningOk',
    ),
    take_back_evening_ok: change(
      'Taking back the evening OK',
      'לבטל את האישור לערב',
      'autopilot.takeBackEveningOk',
    ),
    make_new_post: spending(
      'Making a new Post for an empty Slot',
      'ליצור פוסט חדש למשבצת ריקה',
      'pipelines.makeNewPost',
    ),
    hide_pipeline_suggestion: change(
      "Hiding a Pipeline's suggestion",
      'להסתיר הצעה של מסלול תוכן',
      'pipelines.suggestionNotNow',
    ),
    link_library: change('Linking Folders to a Pipeline', 'לקשר תיקיות למסלול תוכן', 'pipelines.saveLinked'),
    choose_pipeline_channels: change(
      "Choosing a Pipeline's Channels",
      'לבחור את הערוצים של מסלול תוכן',
      'channelPicker.save',
    ),
    save_recipe: change(
      'Changing the Recipe',
      'לשנות את המתכון',
      'pipelines.saveRecipe',
      'recipeStart.start',
      'recipeStart.useTool',
      'recipeStart.addPart',
      'recipeStart.change',
    ),
  }),
  ...notMovedYet('pipelines', 'self', {
    keep_step_tool: change("Keeping a step's tool", 'להשאיר את הכלי של שלב', 'recipeStart.answerOffer'),
  }),
  ...notMovedYet('pipelines', 'editor', {
    save_rules_look: change(
      "Changing a Pipeline's rules and look",
      'לשנות את הכללים והמראה של מסלול תוכן',
      'rulesLook.save',
      'textStyle.save',
    ),
  }),
  ...notMovedYet('posts', 'editor', {
    publish_now: publishing(
      'Publishing the skipped Channels now',
      'לפרסם עכשיו בערוצים שדולגו',
      'postSheet.publishNow',
    ),
    retry_publish: publishing('Posting again', 'לפרסם שוב', 'postSheet.retryPublish'),
    snap_into_reels: spending('Snapping into reels', 'לחתוך לרילס', 'postSheet.snap'),
    retry_step: change('Trying a step again', 'לנסות שלב שוב', 'postSheet.retryStep'),
    save_post_channels: change(
      "Changing a Post's Channels",
      'לשנות את הערוצים של פוסט',
      'postSheet.saveChannels',
      'postSheet.saveTiktokChoices',
    ),
    change_cover: change(
      'Changing the Cover',
      'לשנות את תמונת השער',
      'postSheet.chooseCover',
      'postSheet.uploadCover',
    ),
    edit_pictures: change(
      "Changing a Post's pictures",
      'לשנות את התמונות של פוסט',
      'postSheet.editPictures',
      'postSheet.addPicture',
    ),
    edit_music: change("Changing a Post's music", 'לשנות את המוזיקה של פוסט', 'postSheet.editMusic'),
    keep_note: change(
      'Keeping a note for every later Post',
      'לשמור הערה לכל פוסט שבא אחריו',
      'postSheet.keepNote',
      'postSheet.keptNotes',
    ),
  }),
  ...notMovedYet('posts', 'viewer', {
    download_post: read(
      'Downloading a Post',
      'להוריד פוסט',
      'postDownload.save',
      'postDownload.show',
      'postDownload.onProgress',
      'postDownload.cancel',
    ),
  }),
  ...notMovedYet('making', 'editor', {
    pick_up_post: spending('Picking a Post up', 'להתחיל ליצור פוסט', 'making.pickUp', 'postSheet.remakeHere'),
  }),
  ...notMovedYet('making', 'maker', {
    ok_redo: spending('Making a Redo', 'ליצור פוסט מחדש', 'postSheet.redoOk'),
    stop_making: change('Stopping a Post being made', 'לעצור יצירה של פוסט', 'postSheet.costStop'),
  }),
  ...notMovedYet('making', 'editor', {
    stop_remake: change(
      'Stopping a new version of a Post',
      'לעצור יצירה של גרסה חדשה',
      'postSheet.stopRemake',
    ),
  }),
  ...notMovedYet('making', 'maker', {
    retry_making: change(
      'Making a Post again after a top-up',
      'ליצור פוסט שוב אחרי טעינה',
      'postSheet.retryMaking',
    ),
    order_again: spending('Ordering a step again', 'להזמין שלב שוב', 'postSheet.retryStep'),
    let_post_go: change('Letting a Post go', 'לשחרר פוסט', 'postSheet.letGo'),
  }),
  ...notMovedYet('stats', 'viewer', {
    export_stats: read('Exporting the Stats', 'לייצא את הנתונים', 'statsExport.save', 'statsExport.show'),
  }),
  ...notMovedYet('page', 'self', {
    make_page: change('Making a Page', 'ליצור עמוד', 'firstRun.makePage'),
  }),
  ...notMovedYet('page', 'manager', {
    change_page_logo: change("Changing the Page's logo", 'להחליף את הלוגו של העמוד', 'pageLogo.set'),
  }),
  ...notMovedYet('members', 'self', {
    leave_page: deletion('Leaving a Page', 'לעזוב עמוד', 'members.remove'),
  }),
  ...notMovedYet('bell', 'self', {
    accept_invitation: change('Accepting an Invitation', 'לקבל הזמנה', 'notifications.acceptInvitation'),
  }),
  ...notMovedYet('addons', 'self', {
    say_not_now: change('Hiding an Add-on suggestion', 'להסתיר הצעה לתוסף', 'addons.sayNotNow'),
  }),
  ...notMovedYet('connections', 'self', {
    choose_ai_account: change(
      'Choosing the AI Account',
      'לבחור את חשבון ה-AI',
      'aiAccounts.setDefaultAccount',
      'aiAccounts.setModelAndEffort',
    ),
  }),
  ...notMovedYet('computer', 'self', {
    change_handoff: change(
      'Changing the Handoff folder',
      'לשנות את תיקיית ההעברה',
      'settings.chooseHandoffFolder',
    ),
    update_vellora: change('Updating Vellora', 'לעדכן את Vellora', 'updates.accept', 'updates.decline'),
  }),
  ...notMovedYet('you', 'self', {
    change_profile: change(
      'Changing your profile',
      'לשנות את הפרופיל שלך',
      'settings.changeDisplayName',
      'settings.changeUsername',
      'settings.sendConfirmationAgain',
      'userPhoto.set',
    ),
    remove_photo: deletion('Removing your photo', 'להסיר את התמונה שלך', 'userPhoto.remove'),
    choose_notifications: change(
      'Changing the Notification settings',
      'לשנות את הגדרות ההתראות',
      'settings.chooseNotification',
    ),
  }),
  ...notMovedYet('bell', 'self', {
    mark_read: change(
      'Marking Notifications read',
      'לסמן התראות כנקראו',
      'notifications.markRead',
      'notifications.markAllRead',
    ),
  }),
]

/** What the agent never does. */
export const NEVER_THE_AGENTS: readonly NeverEntry[] = [
  neverEntry('sign_in', 'sign_in', null, [
    'session.signIn',
    'session.signUp',
    'session.signUpOpen',
    'session.forgotPassword',
  ]),
  neverEntry('sign_out', 'sign_in', 'settings', ['session.signOut']),
  neverEntry('change_email', 'sign_in', 'settings', ['settings.changeEmail']),
  neverEntry('change_password', 'sign_in', 'settings', ['settings.changePassword']),
  neverEntry('add_phone', 'sign_in', 'settings', ['settings.phoneCode']),
  neverEntry('remove_phone', 'sign_in', 'settings', ['settings.removePhone']),
  neverEntry('sign_out_computer', 'sign_in', 'settings', ['settings.signOutComputer']),
  neverEntry('sign_in_ai_account', 'sign_in', 'connections', ['aiAccounts.signIn', 'firstRun.getAiApp']),
  neverEntry('sign_in_tool_account', 'sign_in', 'connections', [
    'toolAccounts.signIn',
    'toolAccounts.signOut',
    'toolAccounts.addHeygenKey',
  ]),
  neverEntry('demo_sign_in', 'sign_in', 'pipelines', [
    'demoSignIn.status',
    'demoSignIn.save',
    'demoSignIn.allow',
    'demoSignIn.remove',
  ]),
  neverEntry('allow_in_system', 'sign_in', 'settings', ['macAccess.openSystemSettings']),
  neverEntry('delete_page', 'delete_page', 'page_settings', ['pageSettings.delete']),
  neverEntry('operator_invitations', 'operator', 'settings', [
    'operatorInvitations.read',
    'operatorInvitations.send',
    'operatorInvitations.resend',
    'operatorInvitations.cancel',
  ]),
  neverEntry('window', 'window', null, [
    'menu.onAsk',
    'unsaved.onAsk',
    'unsaved.answer',
    'settings.takeDamaged',
    'typedWords.read',
    'typedWords.keep',
    'guides.read',
    'guides.keep',
    'firstRun.read',
    'firstRun.keep',
    'pageChoice.read',
    'pageChoice.remember',
    'notifications.seen',
    'notifications.markSeen',
    'notifications.takePressed',
    'notifications.onPopUpPressed',
    'tips.answered',
    'tips.answer',
  ]),
  neverEntry('agent_change_card', 'window', null, [
    'agentChanges.state',
    'agentChanges.onChange',
    'agentChanges.press',
    'agentChanges.leave',
    'agentChanges.cancel',
    'agentChanges.undo',
  ]),
  neverEntry('agent_chat', 'window', null, [
    'agentChat.state',
    'agentChat.onChange',
    'agentChat.send',
    'agentChat.retry',
    'agentChat.stop',
    'agentChat.newChat',
    'agentChat.beginPlanning',
    'agentChat.answer',
    'agentChat.decide',
    'agentChat.buildAgain',
    'agentChat.pick',
    'agentChat.open',
    'agentChat.remove',
    'agentChat.openLink',
    'agentChat.onOpenScreen',
    'agentChat.tellTeam',
    'agentChat.holdVideo',
    'agentChat.letGoOfVideos',
  ]),
]

function ofKind(kind: ActionKind) {
  return (en: string, he: string, ...calls: readonly string[]) => ({ kind, doing: wordPair(en, he), calls })
}
