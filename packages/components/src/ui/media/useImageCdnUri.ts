import {useMemo} from 'react'
import {imageCdnUri, type ResizeOptions} from './imageCdn'

export const useImageCdnUri = (uri: string, {height, quality, width}: ResizeOptions = {}) =>
  useMemo(() => imageCdnUri(uri, {height, quality, width}), [height, quality, uri, width])
