import * as Updates from 'expo-updates'
import type {PendingUpdate} from './pendingUpdate'

type Progress = (received: number, total: number) => void

let downloadedId: string | undefined

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

const describe = (manifest: Partial<Updates.Manifest>): PendingUpdate => {
  const metadata: Record<string, unknown> = Object('metadata' in manifest ? manifest.metadata : {})
  const id = manifest.id ?? ''
  return {
    description: textOf(metadata.description),
    failedInstall: false,
    isMandatory: metadata.isMandatory === true || metadata.isMandatory === 'true',
    isPending: id !== '' && id === downloadedId,
    label: textOf(metadata.label),
    packageHash: id,
    packageSize: Number(metadata.packageSize) || 0,
  }
}

/** Client of the update server. expo-updates only downloads updates with a valid signature. */
export const updateService = {
  check: async (): Promise<PendingUpdate | null> => {
    if (!Updates.isEnabled) return null
    const {isAvailable, manifest} = await Updates.checkForUpdateAsync()
    return isAvailable ? describe(manifest) : null
  },
  download: async (onProgress: Progress): Promise<void> => {
    const {isNew, manifest} = await Updates.fetchUpdateAsync()
    if (!isNew) throw new Error('The update is no longer available')
    downloadedId = manifest.id
    onProgress(1, 1)
  },
}
