import {join} from 'node:path'
import {capture, offline, root} from './run.ts'

/** Bundles the app of a build variant to a folder. */
export const exportApp = async (variant: string, folder: string, options: string[]) => {
  const {output, status} = await capture('expo', ['export', '--output-dir', folder, ...options], {
    cwd: join(root, 'packages/app'),
    env: {
      CI: '1',
      // The settings in .env.local are for the developer's own builds, not for tests.
      EXPO_NO_DOTENV: '1',
      EXPO_PUBLIC_BUILD_VARIANT: variant,
      ...offline,
    },
  })
  if (status !== 0) throw new Error(`Bundling the app has failed:\n${output}`)
}
