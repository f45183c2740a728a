import {spawn, type SpawnOptions} from 'node:child_process'
import {join} from 'node:path'

export const root = join(import.meta.dirname, '..')

/** Prevent the Expo CLI from sending telemetry and making requests. */
export const offline = {EXPO_NO_TELEMETRY: '1', EXPO_OFFLINE: '1'}

const programs = join(root, 'node_modules', '.bin')

type LaunchOptions = Omit<SpawnOptions, 'env'> & {env?: Record<string, string | undefined>}

export const launch = (program: string, args: string[], {env, ...options}: LaunchOptions = {}) =>
  spawn(program, args, {
    cwd: root,
    env: {...process.env, ...env, PATH: `${programs}:${process.env.PATH}`},
    stdio: 'inherit',
    ...options,
  })

export type Outcome = {output: string; status: number}

/** Runs a program and resolves to its output and exit code. */
export const capture = (program: string, args: string[], options: LaunchOptions = {}) =>
  new Promise<Outcome>((resolve, reject) => {
    const child = launch(program, args, {...options, stdio: ['ignore', 'pipe', 'pipe']})
    const chunks: Buffer[] = []
    child.stdout?.on('data', chunk => chunks.push(chunk))
    child.stderr?.on('data', chunk => chunks.push(chunk))
    child.on('error', reject)
    child.on('close', status =>
      resolve({output: Buffer.concat(chunks).toString(), status: status ?? 1}),
    )
  })
