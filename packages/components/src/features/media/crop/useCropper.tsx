import {type ReactNode, useState} from 'react'
import type {PickedAsset} from '../picker/useImagePicker'
import {WebPhotoCropper} from './WebPhotoCropper'

type CropperProps = {aspectRatio: number; cropShape?: 'circle' | 'square'}
type Task = {asset: PickedAsset; finish: (asset: PickedAsset | null) => void}

/** Lets the user crop a picked image. Resolves with null if they cancel. */
export const useCropper = ({
  aspectRatio,
  cropShape,
}: CropperProps): {
  crop: (asset: PickedAsset) => Promise<PickedAsset | null>
  cropper: ReactNode
} => {
  const [task, setTask] = useState<Task>()

  const finish = (asset: PickedAsset | null) => {
    setTask(undefined)
    task?.finish(asset)
  }

  return {
    crop: asset =>
      // Cropping would remove a GIF's animation.
      asset.mimeType === 'image/gif'
        ? Promise.resolve(asset)
        : new Promise(resolve => setTask({asset, finish: resolve})),
    cropper: task && (
      <WebPhotoCropper
        aspectRatio={aspectRatio}
        contentType={task.asset.mimeType ?? 'image/jpeg'}
        cropShape={cropShape}
        onCrop={({contentType, ...picture}) =>
          finish({...task.asset, ...picture, mimeType: contentType})
        }
        onDismiss={() => finish(null)}
        // Uses the uncropped image: the form crops it when rendering.
        onError={() => finish(task.asset)}
        uri={task.asset.uri}
      />
    ),
  }
}
