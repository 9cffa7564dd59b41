/** For `t`: what the chat answers to a link to a video. */
export const LINK_LINE = "I can't open links yet. Save the video and drop it here."

/**
 * A scheme is optional, but the host needs a dot in it. The lookbehind stops a match from starting
 * inside a word, and a path ends at a space, quote or closing bracket. `matchAll` throws without
 * the `g` flag.
 */
const ADDRESS =
  /(?<![a-z0-9-])(?:https?:\/\/)?(?:www\.)?[a-z0-9-]+(?:\.[a-z0-9-]+)+(?::\d+)?(?:\/[^\s<>"'`)\]]*)?/gi
const PREFIX = /^(?:https?:\/\/)?(?:www\.)?/i
/**
 * Takes off the marks that end a sentence, so "youtu.be/abc?!" becomes "youtu.be/abc". The
 * lookbehind lets a match start only at the first mark of a run.
 */
const PUNCTUATION_END = /(?<![.,;:!?])[.,;:!?]+$/

/** Where the platforms show a video: the host, whose subdomains count too where said, and the path. */
const VIDEO_PLACES: readonly {
  readonly host: string
  readonly subdomains?: true
  readonly path: RegExp
}[] = [
  { host: 'youtube.com', subdomains: true, path: /^(?:watch|shorts|live|embed|v)\b/ },
  { host: 'youtu.be', path: /^./ },
  { host: 'tiktok.com', subdomains: true, path: /^(?:[^/]+\/video\/|t\/|@[^/]+\/video)/ },
  { host: 'vm.tiktok.com', path: /^./ },
  { host: 'vt.tiktok.com', path: /^./ },
  { host: 'instagram.com', subdomains: true, path: /^(?:reels?|p|tv)\/./ },
  { host: 'facebook.com', subdomains: true, path: /^(?:(?:watch|reel)\b|share\/[rv]\b|[^/]+\/videos)/ },
  { host: 'fb.watch', path: /^./ },
  { host: 'vimeo.com', subdomains: true, path: /^(?:\d|channels\/|groups\/)/ },
  { host: 'x.com', path: /^[^/]+\/status\/\d/ },
  { host: 'twitter.com', path: /^[^/]+\/status\/\d/ },
  { host: 'dailymotion.com', path: /^video\// },
  { host: 'twitch.tv', path: /^(?:videos\b|[^/]+\/clip)/ },
  { host: 'v.redd.it', path: /^./ },
]
const VIDEO_FILE = /\.(?:mp4|mov|m4v|webm|mkv|avi|mpe?g|wmv)(?:[?#].*)?$/

/** Whether a text holds a link to a video. */
export function videoLinkIn(text: string): boolean {
  // Lowercasing comes first because the patterns for hosts, paths and file endings have no `i`
  // flag.
  return [...text.matchAll(ADDRESS)].some(([address]) => isVideoAddress(address.toLowerCase()))
}

function isVideoAddress(address: string): boolean {
  const bare = address.replace(PREFIX, '').replace(PUNCTUATION_END, '')
  const hostEnd = bare.indexOf('/')
  // A bare host, or a file name such as "clip.mp4", has no slash and so is no link to a video.
  if (hostEnd < 0) return false
  const host = bare.slice(0, hostEnd).replace(/:\d+$/, '')
  const path = bare.slice(hostEnd + 1)
  // The added dot lets "m.youtube.com" count but not "notyoutube.com".
  const isOn = (place: string, subdomains = false) =>
    host === place || (subdomains && host.endsWith(`.${place}`))
  return (
    VIDEO_FILE.test(path) ||
    VIDEO_PLACES.some(place => isOn(place.host, place.subdomains) && place.path.test(path))
  )
}
