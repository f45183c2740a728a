import {mkdtempSync, rmSync} from 'node:fs'
import {createRequire} from 'node:module'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {capture, root} from '../scripts/run.ts'
import type {Ratio} from './ratio.ts'

const {loadConfig, runBuild} = createRequire(import.meta.url)('metro')

const sources = join(root, 'packages/components/src/')

type Context = {resolveRequest: (context: Context, name: string, platform: string) => unknown}

const bundle = async (entry: string, out: string) => {
  const config = await loadConfig(
    {cwd: root},
    {
      projectRoot: root,
      reporter: {update: () => undefined},
      resolver: {
        resolveRequest: (context: Context, name: string, platform: string) =>
          context.resolveRequest(context, name.replace(/^@\//, sources), platform),
        sourceExts: ['ts', 'tsx', 'js', 'mjs', 'cjs', 'json'],
      },
      serializer: {getModulesRunBeforeMainModule: () => [], getPolyfills: () => []},
    },
  )
  await runBuild(config, {dev: false, entry, minify: false, out, platform: 'web'})
}

/**
 * Runs engineWork.ts in Hermes, if HERMES contains the path of its command line program. Hermes has no JIT
 * compiler, so the times are closer to a phone's than those of Node.
 */
export const measure = async (): Promise<Ratio[]> => {
  const {HERMES} = process.env
  if (!HERMES) return []
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  try {
    const script = join(folder, 'work.js')
    await bundle('bench/engineWork.ts', script)
    const {output, status} = await capture(HERMES, ['-O', script])
    if (status !== 0) throw new Error(output.slice(-2000))
    return JSON.parse(output.trim().split('\n').at(-1) ?? '')
  } finally {
    rmSync(folder, {recursive: true})
  }
}
