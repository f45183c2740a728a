import type {UploadOptions} from './clientTypes'
import {getDownloadURL, storageClient, storageRef, uploadFile} from './firebaseClients'

const storage = {
  ref: (folder: string, fileName: string) => {
    const path = `${folder.replace(/\/+$/, '')}/${fileName}`
    return {
      getDownloadURL: (): Promise<string> => getDownloadURL(storageRef(storageClient(), path)),
      /** Stores a file of the device, or one given as a data URL. */
      put: (uri: string, options?: UploadOptions) => uploadFile(path, uri, options),
    }
  },
}

export const FirebaseStorage = () => storage
