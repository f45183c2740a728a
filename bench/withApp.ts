import {openWorld} from '../e2e/app.ts'
import {exportWeb} from '../scripts/exportWeb.ts'
import {serveWeb} from '../scripts/serveWeb.ts'

export type World = Awaited<ReturnType<typeof openWorld>>

export const prepare = () => exportWeb('e2e')

/** Serves the built page while the work goes on. */
export const withPage = async <Result>(work: () => Promise<Result>, variant = 'e2e') => {
  const site = await serveWeb(await exportWeb(variant))
  process.env.APP_URL = site.address
  try {
    return await work()
  } finally {
    site.stop()
  }
}

/** Opens a back end for the page that is being served. */
export const withWorld = async <Result>(work: (world: World) => Promise<Result>) => {
  const world = await openWorld()
  try {
    return await work(world)
  } finally {
    await world.close()
  }
}

export const withApp = <Result>(work: (world: World) => Promise<Result>, variant?: string) =>
  withPage(() => withWorld(work), variant)
