import type { Area } from './http/route.ts'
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
import { invitationsArea } from './routes/invitations.ts'
import { libraryArea } from './routes/library/library.ts'
import { libraryChangesArea } from './routes/library/library-changes.ts'
import { libraryUploadsArea } from './routes/library/library-uploads.ts'
import { makingListArea } from './routes/making/making-list.ts'
import { makingReportsArea } from './routes/making/making-reports.ts'
import { manualMakingArea } from './routes/making/manual-making.ts'
import { pickUpArea } from './routes/making/pick-up.ts'
import { platesArea } from './routes/making/plates.ts'
import { postUploadArea } from './routes/making/post-upload.ts'
import { stepFilesArea } from './routes/making/step-files.ts'
import { stepResultsArea } from './routes/making/step-results.ts'
import { trialMakingArea } from './routes/making/trial-making.ts'
import { membersArea } from './routes/members.ts'
import { notificationSettingsArea } from './routes/notification-settings.ts'
import { operatorArea } from './routes/operator.ts'
import { pagesArea } from './routes/pages.ts'
import { phonePageArea } from './routes/phone/phone-page.ts'
import { phoneStartsArea } from './routes/phone/phone-starts.ts'
import { pipelineBuildsArea } from './routes/pipeline/builds.ts'
import { ideasArea } from './routes/pipeline/ideas.ts'
import { lessonsArea } from './routes/pipeline/lessons.ts'
import { makeNewArea } from './routes/pipeline/make-new.ts'
import { newPipelineArea } from './routes/pipeline/new-pipeline.ts'
import { pipelineChangesArea } from './routes/pipeline/pipeline-changes.ts'
import { pipelineLooksArea } from './routes/pipeline/pipeline-looks.ts'
import { pipelineSettingsArea } from './routes/pipeline/pipeline-settings.ts'
import { recipesArea } from './routes/pipeline/recipes.ts'
import { trialPostArea } from './routes/pipeline/trial-post.ts'
import { pipelinesListArea } from './routes/pipelines-list.ts'
import { postLifeArea } from './routes/post-life.ts'
import { postMediaArea } from './routes/post-media.ts'
import { postSheetArea } from './routes/post-sheet/post-sheet.ts'
import { profileArea } from './routes/profile.ts'
import { sessionArea } from './routes/session.ts'
import { sitePagesArea } from './routes/site-pages.ts'
import { statsArea } from './routes/stats.ts'
import { storageArea } from './routes/storage.ts'
import { storyMemoryArea } from './routes/story-memory.ts'
import { teamListArea } from './routes/team-list.ts'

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
  pipelineBuildsArea,
  makeNewArea,
  storyMemoryArea,
  calendarArea,
  statsArea,
  teamListArea,
  browserPagesArea,
  sitePagesArea,
]
