import {randomUuid} from '@/model/device/randomUuid'

/** Hands a file to the browser, which puts it among its downloads. */
export const savePhoto = async (address: string, extension: string): Promise<void> => {
  const link = document.createElement('a')
  link.download = randomUuid() + extension
  link.href = address
  link.click()
}
