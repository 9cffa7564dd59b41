import type { Area } from './frame/service-context.ts'
import { addonsArea } from './routes/addons.ts'
import { autopilotArea } from './routes/autopilot.ts'
import { bellArea } from './routes/bell.ts'
import { browserPagesArea } from './routes/browser-pages.ts'
import { calendarArea } from './routes/calendar.ts'
import { channelLoginPageArea } from './routes/channel-login-page.ts'
import { channelsArea } from './routes/channels.ts'
import { clipsArea } from './routes/clips.ts'
import { computersArea } from './routes/computers.ts'
import { devicesArea } from './routes/devices.ts'
import { homeArea } from './routes/home.ts'
import { ideasArea } from './routes/ideas.ts'
import { invitationsArea } from './routes/invitations.ts'
import { lessonsArea } from './routes/lessons.ts'
import { libraryArea } from './routes/library.ts'
import { libraryChangesArea } from './routes/library-changes.ts'
import { libraryUploadsArea } from './routes/library-uploads.ts'
import { makeNewArea } from './routes/make-new.ts'
import { makingListArea } from './routes/making-list.ts'
import { makingReportsArea } from './routes/making-reports.ts'
import { manualMakingArea } from './routes/manual-making.ts'
import { membersArea } from './routes/members.ts'
import { newPipelineArea } from './routes/new-pipeline.ts'
import { notificationSettingsArea } from './routes/notification-settings.ts'
import { operatorArea } from './routes/operator.ts'
import { pagesArea } from './routes/pages.ts'
import { phonePageArea } from './routes/phone-page.ts'
import { phoneStartsArea } from './routes/phone-starts.ts'
import { pickUpArea } from './routes/pick-up.ts'
import { pipelineChangesArea } from './routes/pipeline-changes.ts'
import { pipelineLooksArea } from './routes/pipeline-looks.ts'
import { pipelineSettingsArea } from './routes/pipeline-settings.ts'
import { pipelinesListArea } from './routes/pipelines-list.ts'
import { platesArea } from './routes/plates.ts'
import { postLifeArea } from './routes/post-life.ts'
import { postMediaArea } from './routes/post-media.ts'
import { postSheetArea } from './routes/post-sheet.ts'
import { postUploadArea } from './routes/post-upload.ts'
import { profileArea } from './routes/profile.ts'
import { recipesArea } from './routes/recipes.ts'
import { sessionArea } from './routes/session.ts'
import { statsArea } from './routes/stats.ts'
import { stepFilesArea } from './routes/step-files.ts'
import { stepResultsArea } from './routes/step-results.ts'
import { storageArea } from './routes/storage.ts'
import { storyMemoryArea } from './routes/story-memory.ts'
import { teamListArea } from './routes/team-list.ts'
import { trialMakingArea } from './routes/trial-making.ts'
import { trialPostArea } from './routes/trial-post.ts'

/** All that the service answers. An area's tables may refer to those of the areas above it. */
export const AREAS: readonly Area[] = [
  sessionArea,
  profileArea,
  devicesArea,
  pagesArea,
  membersArea,
  invitationsArea,
  operatorArea,
  bellArea,
  notificationSettingsArea,
  homeArea,
  computersArea,
  addonsArea,
  storageArea,
  postLifeArea,
  makingListArea,
  manualMakingArea,
  pickUpArea,
  trialMakingArea,
  makingReportsArea,
  stepResultsArea,
  stepFilesArea,
  postUploadArea,
  postMediaArea,
  postSheetArea,
  platesArea,
  pipelineLooksArea,
  pipelineSettingsArea,
  autopilotArea,
  phoneStartsArea,
  phonePageArea,
  clipsArea,
  libraryArea,
  libraryUploadsArea,
  libraryChangesArea,
  channelsArea,
  channelLoginPageArea,
  newPipelineArea,
  pipelineChangesArea,
  pipelinesListArea,
  recipesArea,
  ideasArea,
  lessonsArea,
  trialPostArea,
  makeNewArea,
  storyMemoryArea,
  calendarArea,
  statsArea,
  teamListArea,
  browserPagesArea,
]
