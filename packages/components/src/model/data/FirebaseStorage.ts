import type {UploadOptions} from './clientTypes'
import {getDownloadURL, storageClient, storageRef, uploadFile} from './firebaseClients'

const storage = {
  ref: (folder: string, fileName: string) => {
    const path = `${folder.replace(/\/+$/, '')}/${fileName}`
    return {
      getDownloadURL: (): Promise<string> => getDownloadURL(storageRef(storageClient(), path)),
      /** Uploads a local file or a data URL. */
      put: (uri: string, options?: UploadOptions) => uploadFile(path, uri, options),
    }
  },
}

export const FirebaseStorage = () => storage
