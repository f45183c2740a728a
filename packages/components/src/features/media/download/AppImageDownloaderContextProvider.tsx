import {type ReactNode, useState} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {AppImageDownloader} from './AppImageDownloader'
import {ImageDownloaderContext} from './ImageDownloaderContext'

export function AppImageDownloaderContextProvider({children}: {children: ReactNode}) {
  const logger = useLoggingService()
  const [downloader] = useState(() => new AppImageDownloader(logger))
  return <ImageDownloaderContext value={downloader}>{children}</ImageDownloaderContext>
}
