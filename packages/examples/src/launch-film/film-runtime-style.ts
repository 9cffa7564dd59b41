/**
 * A video has too few colours for a soft background, which would get rings. Specks of black and white, too faint to be
 * seen themselves, hide the steps on any colour.
 */
const GRAIN = `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256"><filter id="grain" x="0" y="0" width="100%" height="100%" color-interpolation-filters="sRGB"><feTurbulence type="fractalNoise" baseFrequency="0.73" numOctaves="3" stitchTiles="stitch"/><feColorMatrix values="1 0 0 0 0 1 0 0 0 0 1 0 0 0 0 1 0 0 0 0"/><feComponentTransfer><feFuncR type="discrete" tableValues="0 1"/><feFuncG type="discrete" tableValues="0 1"/><feFuncB type="discrete" tableValues="0 1"/><feFuncA type="table" tableValues="0.08 0 0.08"/></feComponentTransfer></filter><rect width="256" height="256" filter="url(#grain)"/></svg>`

/**
 * How the elements look that the film's runtime makes. The headings' caret takes no room, so that no letter moves for
 * it. A heading or caret of the page's own is never seen.
 */
export const RUNTIME_STYLE = `.vf-stage, .vf-shot, .vf-headings, .vf-block { position: absolute; inset: 0; }
.vf-stage, .vf-shot { overflow: hidden; }
.vf-stage { z-index: 0; pointer-events: none; }
.vf-stage::before { content: ""; position: absolute; inset: 0; background: url("data:image/svg+xml,${encodeURIComponent(GRAIN)}"); }
.vf-shot, .vf-cover, .vf-input, .vf-block { display: none; }
.vf-page { position: absolute; left: 0; top: 0; transform-origin: 0 0; }
.vf-card { border-radius: 14px; overflow: hidden; box-shadow: 0 30px 80px rgb(22 19 29 / 18%), 0 0 0 1px rgb(22 19 29 / 6%); }
.vf-screen { position: absolute; inset: 0; width: 100%; height: 100%; }
.vf-cover, .vf-input { position: absolute; }
.vf-input { white-space: nowrap; overflow: hidden; }
.vf-icaret { display: inline-block; width: 2px; height: 0.9em; margin-inline-start: 2px; vertical-align: middle; }
.vf-headings { z-index: 50; pointer-events: none; }
.vf-block { flex-direction: column; align-items: center; justify-content: center; font-weight: 700; letter-spacing: -0.02em; line-height: 1.2; text-align: center; white-space: nowrap; }
.vf-caret { display: inline-block; width: 0.06em; height: 0.9em; margin-inline: 0.06em -0.12em; vertical-align: -0.08em; }
[data-film="heading"]:not([data-vf]), [data-film="caret"]:not([data-vf]) { display: none !important; }`
