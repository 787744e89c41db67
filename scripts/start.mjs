import { installPackages, root } from './packages.mjs'

installPackages()
const { createServer } = await import('vite')
const server = await createServer({
  root,
  logLevel: 'warn',
  server: { port: Number(process.env.PORT) || 5173 },
})
await server.listen()

console.log(`
  The app is running:  ${server.resolvedUrls.local[0]}
  Sample pupil:        nibbo2027
  Password:            Nibbo2027

  Ctrl+C ends it.
`)
