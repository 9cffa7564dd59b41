/** What the general Drawing leaves beside its video: the Blueprint that it drew, counted in frames. */
export const DRAWN_BLUEPRINT = 'measured-blueprint.json'
export const DRAWING_COVER = 'cover.jpg'
/** The pictures of a Post that is counted in pages, with their manifest. */
export const PAGES_FOLDER = 'pages'

/** Where the pictures of a step lie, if it made any: in the folder that it writes, or beside the video that it drew. */
export function picturesFolderOf(writes: string): string {
  return writes.endsWith('.mp4') ? `${drawingFolderOf(writes)}/${PAGES_FOLDER}` : writes
}

/** The folder of a drawn video. */
export function drawingFolderOf(video: string): string {
  return video.slice(0, Math.max(0, video.lastIndexOf('/'))) || video
}
