import { build, type Rolldown } from 'vite'
import { expect, test } from 'vitest'
import { type Evening, eveningOf, playEvening } from './evening'

/**
 * EVENINGS=10000 npx vitest run evenings
 * SEED=… begins with that evening.
 */
const EVENINGS = Number(process.env.EVENINGS ?? 300)
const FIRST = Number(process.env.SEED ?? 1)

/** One file without components and styles, so that a simulated device starts the app within a millisecond. */
async function buildApp() {
  const src = `${process.cwd()}/src`
  const withoutScreen = {
    name: 'without-screen',
    enforce: 'pre' as const,
    resolveId: (id: string) =>
      /\/(camera|recorderWeb|fetchWithProgress)$/.test(id) ? `${src}/testing/evening/hardware.ts` : undefined,
    load: (id: string) => (/\.(vue|css)$/.test(id) ? 'export default {}' : undefined),
  }
  const built = await build({
    configFile: false,
    logLevel: 'error',
    plugins: [withoutScreen],
    resolve: { alias: { '@': src } },
    build: {
      write: false,
      minify: false,
      target: 'esnext',
      lib: { entry: `${src}/testing/evening/app.ts`, formats: ['cjs'] },
      // VueUse belongs to it, since its timers have to follow the simulated clock.
      rolldownOptions: { external: /^[a-z]|^@(?!\/|vueuse)/, output: { codeSplitting: false } },
    },
  })
  return (built as Rolldown.RolldownOutput[])[0].output[0].code
}

test('whatever happens on an evening, in the end the server has the last answers', async () => {
  const code = await buildApp()
  const play = (evening: Evening) => playEvening(code, evening)
  const sums: Record<string, number> = {}
  for (let seed = FIRST; seed < FIRST + EVENINGS; seed++) {
    const evening = eveningOf(seed)
    const { problems, counts } = await play(evening)
    for (const [name, count] of Object.entries(counts)) sums[name] = (sums[name] ?? 0) + count
    if (!problems.length) continue
    // Drops each step without which the evening still fails.
    for (let index = evening.steps.length - 1; index >= 0; index--) {
      const steps = evening.steps.toSpliced(index, 1)
      if ((await play({ ...evening, steps })).problems.length) evening.steps = steps
    }
    const shortest = await play(evening)
    expect.fail([`SEED=${seed}, ${evening.scene}`, ...shortest.log, ...shortest.problems].join('\n'))
  }
  if (process.env.EVENINGS) process.stdout.write(`${JSON.stringify(sums)}\n`)
}, 3_600_000)
