import {ImageCdn} from '@/config/settings'

/** From 0 to 100. */
export const CDNQualitySetting = {Default: 85, High: 85, Low: 50, Max: 100, Medium: 65} as const

/** `height` and `width` in pixels. */
export type ResizeOptions = {height?: number; quality?: number; width?: number}

const moveToCdn = (uri: string) => {
  const {downloadCdn, storageApi, storageApiCdn, storageDownload} = ImageCdn
  if (downloadCdn && uri.startsWith(storageDownload)) {
    return downloadCdn + uri.slice(storageDownload.length)
  }
  if (storageApiCdn && uri.startsWith(storageApi)) {
    return storageApiCdn + uri.slice(storageApi.length)
  }
  return uri
}

/** Compression artefacts are less visible in small images. */
const qualityFor = ({height, width}: ResizeOptions) => {
  if (!height || !width) return CDNQualitySetting.Default
  if (height < 100 && width < 100) return CDNQualitySetting.Low
  return height < 200 && width < 200 ? CDNQualitySetting.Medium : CDNQualitySetting.Default
}

/** The URL that loads an image in the given size. URLs outside our storage are returned unchanged. */
export const imageCdnUri = (uri: string, {height, quality, width}: ResizeOptions) => {
  const cdnUri = moveToCdn(uri)
  if (!ImageCdn.prefix || !cdnUri.startsWith(ImageCdn.prefix)) return cdnUri
  const [base = '', known] = cdnUri.split('?')
  const query = new URLSearchParams(known)
  const asked = {height, quality: quality ?? qualityFor({height, width}), width}
  for (const [name, value] of Object.entries(asked)) if (value) query.append(name, String(value))
  return `${base}?${query}`
}
