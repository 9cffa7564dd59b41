/**
 * Builds the Real-ESRGAN command line. The model table also types the call, so a scale that the
 * named model does not list, such as 2 for `x4plus`, fails to compile.
 */
export const UPSCALE_MODELS = {
  x4plus: { name: 'realesrgan-x4plus', scales: [4] },
  animevideov3: { name: 'realesr-animevideov3', scales: [2, 3, 4] },
} as const

export function realesrganArguments<Model extends keyof typeof UPSCALE_MODELS>(
  input: string,
  output: string,
  model: Model,
  scale: (typeof UPSCALE_MODELS)[Model]['scales'][number],
  format?: string,
): readonly string[] {
  const chosen = ['-n', UPSCALE_MODELS[model].name, '-s', String(scale), '-m', 'models']
  return ['-i', input, '-o', output, ...chosen, ...(format ? ['-f', format] : [])]
}
