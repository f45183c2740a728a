import {openApp} from '../e2e/app.ts'
import {exportWeb} from '../scripts/exportWeb.ts'
import {serveWeb} from '../scripts/serveWeb.ts'

export type App = Awaited<ReturnType<typeof openApp>>

export const prepare = () => exportWeb('e2e')

/** Serves the built app while `work` runs. */
export const withPage = async <Result>(work: () => Promise<Result>, variant = 'e2e') => {
  const site = await serveWeb(await exportWeb(variant))
  process.env.APP_URL = site.address
  try {
    return await work()
  } finally {
    site.stop()
  }
}

/** Runs `work` with a new back end for the served app. */
export const withBackEnd = async <Result>(work: (app: App) => Promise<Result>) => {
  const app = await openApp()
  try {
    return await work(app)
  } finally {
    await app.close()
  }
}

export const withApp = <Result>(work: (app: App) => Promise<Result>, variant?: string) =>
  withPage(() => withBackEnd(work), variant)
