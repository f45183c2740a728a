/** The response of "api-create" for a "generatedImage". */
export type GeneratedImageAnswer = {b64_json?: string; height?: number; width?: number}[] | null

/** Converts the response to a data URL. Throws if there is no image. */
export const readGeneratedImage = (answer: GeneratedImageAnswer | undefined) => {
  const {b64_json: picture, height = 0, width = 0} = answer?.[0] ?? {}
  if (!picture) throw new Error('Image failed to generate')
  return {dataUrl: `data:image/png;base64,${picture}`, height, width}
}
