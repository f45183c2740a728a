import {type ReactNode, useState} from 'react'
import type {PickedAsset} from '../picker/useImagePicker'
import {WebPhotoCropper} from './WebPhotoCropper'

type CropperProps = {aspectRatio: number; cropShape?: 'circle' | 'square'}
type Task = {asset: PickedAsset; finish: (asset: PickedAsset | null) => void}

/** Crops a picked picture. Null when the person thinks better of it. */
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
      // Cropped, a moving picture would stand still.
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
        // As it is: the form cuts it to its shape by itself.
        onError={() => finish(task.asset)}
        uri={task.asset.uri}
      />
    ),
  }
}
