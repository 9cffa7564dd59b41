/** Ways to make a Recipe cheap to render. Its Checks are changed along with its render. */
import type { Recipe } from '@vellora/records/recipes/recipe.ts'

const IN_PIXELS = ['width', 'height', 'size', 'minSize', 'safeX']

/** For compositions that are laid out in the full frame's pixels. */
export function withFrameRate(recipe: Recipe, fps: number): Recipe {
  return withSettings(recipe, { fps, FPS: fps })
}

/** The shortest clip that a lyric Recipe's Checks take, at a third of its size: smooth slow shots take minutes else. */
export function withShortClip(recipe: Recipe): Recipe {
  const short = withSettings(recipe, { clip: { minSeconds: 5, maxSeconds: 7 }, fps: 15 })
  return changed(short, (name, value) =>
    IN_PIXELS.includes(name) && typeof value === 'number' ? Math.round(value / 3) : value,
  )
}

/** Replaces every setting of these names, however deep it lies. */
export function withSettings(recipe: Recipe, settings: Readonly<Record<string, unknown>>): Recipe {
  return changed(recipe, (name, value) => (Object.hasOwn(settings, name) ? settings[name] : value))
}

function changed(recipe: Recipe, change: (name: string, value: unknown) => unknown): Recipe {
  return JSON.parse(JSON.stringify(recipe, change))
}
