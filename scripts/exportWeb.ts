import {join} from 'node:path'
import {exportApp} from './exportApp.ts'
import {root} from './run.ts'

const bundle = async (variant: string) => {
  const folder = join(root, '.cache', `web-${variant}`)
  await exportApp(variant, folder, ['--platform', 'web'])
  return folder
}

const folders = new Map<string, Promise<string>>()

/** Bundles the web app of a build variant once per run. Resolves to its folder. */
export const exportWeb = (variant: string) => {
  const folder = folders.get(variant) ?? bundle(variant)
  folders.set(variant, folder)
  return folder
}
