import {BuildVariant, ResolveBuildVariant} from './buildVariants'
import {readLaunchArguments} from './readLaunchArguments'
import {BuildSettings} from './settings'

type LaunchArgumentOverridesRecord = {
  disableAnimations?: boolean
  disableExperiments?: boolean
  flagOverrides?: Record<string, boolean | string>
  useFirebaseEmulators?: boolean
}

const decode = (value: unknown): unknown => {
  if (typeof value !== 'string') return value
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}

/** Test drivers can pass launch arguments only to development and end-to-end builds. */
const resolveLaunchArguments = (
  variantText: string,
  read: () => Record<string, unknown> | undefined,
): LaunchArgumentOverridesRecord => {
  const variant = ResolveBuildVariant(variantText)
  if (variant !== BuildVariant.ALPHA && variant !== BuildVariant.E2E) return {}
  return Object.fromEntries(
    Object.entries(read() ?? {}).map(([key, value]) => [key, decode(value)]),
  )
}

export const LaunchArgumentOverrides = resolveLaunchArguments(
  BuildSettings.BUILD_VARIANT,
  readLaunchArguments,
)
