import {join} from 'node:path'
import {capture, offline, root} from './run.ts'

const bundle = async (variant: string) => {
  const folder = join(root, '.cache', `web-${variant}`)
  const {output, status} = await capture(
    'expo',
    ['export', '--platform', 'web', '--output-dir', folder],
    {
      cwd: join(root, 'packages/app'),
      env: {CI: '1', EXPO_PUBLIC_BUILD_VARIANT: variant, ...offline},
    },
  )
  if (status !== 0) throw new Error(`The page could not be bundled:\n${output}`)
  return folder
}

const folders = new Map<string, Promise<string>>()

/** Bundles the page of one build variant, once in a run, and answers the folder it lies in. */
export const exportWeb = (variant: string) => {
  const folder = folders.get(variant) ?? bundle(variant)
  folders.set(variant, folder)
  return folder
}
