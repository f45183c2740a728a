import {randomUuid} from '@/model/device/randomUuid'

/** Saves a file as a browser download. */
export const savePhoto = async (address: string, extension: string): Promise<void> => {
  const link = document.createElement('a')
  link.download = randomUuid() + extension
  link.href = address
  link.click()
}
