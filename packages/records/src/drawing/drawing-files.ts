/** What the general Drawing leaves beside its video: the Blueprint that it drew, counted in frames. */
export const DRAWN_BLUEPRINT = 'measured-blueprint.json'
export const DRAWING_COVER = 'cover.jpg'
